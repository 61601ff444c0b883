import type {
  AppSource,
  DevicePublicKeyJwk,
  OtpChallenge,
  PendingRegistration,
  ProfilePatch,
  SignedInAnswer,
  VerifyOtpAnswer,
} from '../records/account.ts';
import type { UserRecord } from '../records/user.ts';

export interface AuthRoutes {
  '/auth/register': { POST: { body: { phone: string }; answer: OtpChallenge } };
  '/auth/login': { POST: { body: { phone: string }; answer: OtpChallenge } };
  '/auth/verify-otp': {
    POST: {
      body: { requestId: string; code: string; publicKeyJwk: DevicePublicKeyJwk };
      answer: VerifyOtpAnswer;
    };
  };
  '/auth/complete-registration': {
    POST: {
      body: PendingRegistration & {
        fullName: string;
        publicKeyJwk: DevicePublicKeyJwk;
        appSource: AppSource;
      };
      answer: SignedInAnswer;
    };
  };
  '/auth/me': { GET: { answer: UserRecord } };
  '/auth/app-entry': { POST: { body: { version: string; source: AppSource }; answer: object } };
  '/auth/profile': { PATCH: { body: ProfilePatch; answer: UserRecord } };
  '/auth/logout': { POST: { answer: object } };
  /** Signs a staff member in as a bot. */
  '/admin/bots/:botId/impersonate': { POST: { answer: SignedInAnswer } };
  '/auth/exit-impersonation': { POST: { answer: SignedInAnswer } };
  /** Registers the public key of the Android wrapper's message service. */
  '/auth/companion-device': {
    POST: { body: { publicKeyJwk: DevicePublicKeyJwk }; answer: { companionToken: string } };
    DELETE: { answer: object };
  };
}
