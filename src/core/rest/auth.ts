import type {
  AppSource,
  DevicePublicKeyJwk,
  PendingRegistration,
  ProfilePatch,
} from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import { callApi } from './client.ts';

export const postAuthRegister = (body: { phone: string }) => callApi('POST', '/auth/register', { body });

export const postAuthLogin = (body: { phone: string }) => callApi('POST', '/auth/login', { body });

export const postAuthVerifyOtp = (body: {
  requestId: string;
  code: string;
  publicKeyJwk: DevicePublicKeyJwk;
}) => callApi('POST', '/auth/verify-otp', { body });

export const postAuthCompleteRegistration = (
  body: PendingRegistration & { fullName: string; publicKeyJwk: DevicePublicKeyJwk; appSource: AppSource },
) => callApi('POST', '/auth/complete-registration', { body });

export const getAuthMe = (token: string) => callApi('GET', '/auth/me', { token });

export const postAuthAppEntry = (token: string, body: { version: string; source: AppSource }) =>
  callApi('POST', '/auth/app-entry', { token, body });

export const patchAuthProfile = (token: string, body: ProfilePatch) =>
  callApi('PATCH', '/auth/profile', { token, body });

export const postAuthLogout = (token: string) => callApi('POST', '/auth/logout', { token, body: {} });

/** Signs a staff member in as a bot. */
export const postAdminBotImpersonate = (botId: UserId, token: string) =>
  callApi('POST', '/admin/bots/:botId/impersonate', { token, params: { botId }, body: {} });

export const postAuthExitImpersonation = (token: string) =>
  callApi('POST', '/auth/exit-impersonation', { token, body: {} });

/** Registers the public key of the Android wrapper's message service. */
export const postAuthCompanionDevice = (token: string, publicKeyJwk: DevicePublicKeyJwk) =>
  callApi('POST', '/auth/companion-device', { token, body: { publicKeyJwk } });

export const deleteAuthCompanionDevice = (token: string) =>
  callApi('DELETE', '/auth/companion-device', { token });
