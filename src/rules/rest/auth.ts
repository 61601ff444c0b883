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

export interface CodeRequest {
  phone: string;
  /** Random id of one attempt to sign in: repeated with it, the request gets the same answer and sends no new code. */
  attemptId?: string;
}

/** A step that only this device can repeat, for example when a bad line has lost the answer. */
interface DeviceStep {
  publicKeyJwk: DevicePublicKeyJwk;
  /** On the device's clock, milliseconds since the epoch: of several tries, one that arrives late is refused. */
  sentAt?: number;
}

export interface AuthRoutes {
  '/auth/register': { POST: { body: CodeRequest; answer: OtpChallenge } };
  '/auth/login': { POST: { body: CodeRequest; answer: OtpChallenge } };
  '/auth/verify-otp': {
    POST: {
      body: DeviceStep & { requestId: string; code: string };
      answer: VerifyOtpAnswer;
    };
  };
  '/auth/complete-registration': {
    POST: {
      body: DeviceStep & PendingRegistration & { fullName: string; appSource: AppSource };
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
