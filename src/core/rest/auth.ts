import type {
  AppSource,
  DevicePublicKeyJwk,
  PendingRegistration,
  ProfilePatch,
} from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { CodeRequest } from '#rules/rest/auth.ts';
import { pause } from '../pause.ts';
import { isUnanswered } from './apiError.ts';
import { callApi } from './client.ts';
import { closeDeadConnections } from './idleConnections.ts';

/** How long an answer may take, in milliseconds, each time that a step of signing in is sent. */
const patience = [5000, 8000, 15_000];
const pauseMs = 1500;

/**
 * Sends a step of signing in until it is answered: the server knows a repeated one and answers it again. Without a session
 * there is no socket that would tell of a dead connection.
 */
async function takeStep<Answer>(
  send: (signal: AbortSignal) => Promise<Answer>,
  [patienceMs, ...later] = patience,
): Promise<Answer> {
  const request = new AbortController();
  const timer = setTimeout(() => request.abort(), patienceMs);
  try {
    return await send(request.signal);
  } catch (error) {
    if (!isUnanswered(error) || later.length === 0) throw error;
  } finally {
    clearTimeout(timer);
  }
  await Promise.all([pause(pauseMs), closeDeadConnections(pauseMs)]);
  return takeStep(send, later);
}

export const postAuthRegister = (body: CodeRequest) =>
  takeStep((signal) => callApi('POST', '/auth/register', { body, signal }));

export const postAuthLogin = (body: CodeRequest) =>
  takeStep((signal) => callApi('POST', '/auth/login', { body, signal }));

export const postAuthVerifyOtp = (body: {
  requestId: string;
  code: string;
  publicKeyJwk: DevicePublicKeyJwk;
}) =>
  takeStep((signal) =>
    callApi('POST', '/auth/verify-otp', { body: { ...body, sentAt: Date.now() }, signal }),
  );

export const postAuthCompleteRegistration = (
  body: PendingRegistration & { fullName: string; publicKeyJwk: DevicePublicKeyJwk; appSource: AppSource },
) =>
  takeStep((signal) =>
    callApi('POST', '/auth/complete-registration', { body: { ...body, sentAt: Date.now() }, signal }),
  );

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
