import type {
  AppSource,
  DevicePublicKeyJwk,
  OtpChallenge,
  PendingRegistration,
  ProfilePatch,
  SignedInAnswer,
  VerifyOtpAnswer,
} from '#runtime/rules/records/account.ts';
import type { UserRecord } from '#runtime/rules/records/user.ts';
import { callApi } from './client.ts';
import { apiPath } from './path.ts';

export const postAuthRegister = (body: { phone: string }) =>
  callApi<OtpChallenge>('POST', '/auth/register', { body });

export const postAuthLogin = (body: { phone: string }) =>
  callApi<OtpChallenge>('POST', '/auth/login', { body });

export const postAuthVerifyOtp = (body: {
  requestId: string;
  code: string;
  publicKeyJwk: DevicePublicKeyJwk;
}) => callApi<VerifyOtpAnswer>('POST', '/auth/verify-otp', { body });

export const postAuthCompleteRegistration = (
  body: PendingRegistration & { fullName: string; publicKeyJwk: DevicePublicKeyJwk; appSource: AppSource },
) => callApi<SignedInAnswer>('POST', '/auth/complete-registration', { body });

export const getAuthMe = (token: string) => callApi<UserRecord>('GET', '/auth/me', { token });

export const postAuthAppEntry = (token: string, body: { version: string; source: AppSource }) =>
  callApi<object>('POST', '/auth/app-entry', { token, body });

export const patchAuthProfile = (token: string, body: ProfilePatch) =>
  callApi<UserRecord>('PATCH', '/auth/profile', { token, body });

export const postAuthLogout = (token: string) => callApi<object>('POST', '/auth/logout', { token, body: {} });

/** A staff member takes a bot's account. */
export const postAdminBotImpersonate = (botId: string, token: string) =>
  callApi<SignedInAnswer>('POST', apiPath`/admin/bots/${botId}/impersonate`, { token, body: {} });

export const postAuthExitImpersonation = (token: string) =>
  callApi<SignedInAnswer>('POST', '/auth/exit-impersonation', { token, body: {} });

/** Registers the key of the wrapper's message service. */
export const postAuthCompanionDevice = (token: string, publicKeyJwk: object) =>
  callApi<{ companionToken: string }>('POST', '/auth/companion-device', { token, body: { publicKeyJwk } });

export const deleteAuthCompanionDevice = (token: string) =>
  callApi<object>('DELETE', '/auth/companion-device', { token });
