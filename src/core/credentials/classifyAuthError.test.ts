/*
 * Checks how failures of sign-in and device storage become a kind and a message. The first group
 * passes finished errors to classifyAuthError and compares the whole result; the second checks
 * which kind toDeviceAuthError chooses from an error and the caller's assumption. Together they
 * fix the order of the checks, for example that a quota error wins over an assumed key failure.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { ApiError } from '../rest/apiError.ts';
import { classifyAuthError, isSessionInvalidMessage } from './classifyAuthError.ts';
import { credentialError, deviceAuthMessages, toDeviceAuthError } from './deviceAuthError.ts';

/**
 * Puts the name first, as most rows need no message; DOMException takes them the other way round.
 */
const named = (name: string, message = '') => new DOMException(message, name);

describe('classifyAuthError', () => {
  // Each row holds a title, the error, the expected kind and the expected message. Rows that
  // expect the fallback text passed below show that the error's own text was empty or withheld.
  it.each([
    ['a device failure', credentialError('device_key'), 'device_key', deviceAuthMessages.deviceKey],
    ['no answer', new ApiError('x', 0), 'network', deviceAuthMessages.network],
    ['a server fault', new ApiError('Internal server error', 503), 'network', deviceAuthMessages.network],
    [
      'a refused proof',
      new ApiError('Invalid or expired auth token', 401),
      'session_invalid',
      deviceAuthMessages.sessionInvalid,
    ],
    [
      'a plain refusal',
      new ApiError('Forbidden', 403),
      'session_invalid',
      'نشست ورود منقضی یا نامعتبر است. لطفاً دوباره وارد شوید.',
    ],
    [
      'a deleted account',
      new ApiError('حساب شما حذف شده است.', 401, undefined, 'ACCOUNT_DELETED'),
      'session_invalid',
      'حساب شما حذف شده است.',
    ],
    ['a wrong code', new ApiError('Invalid OTP code', 400), 'unknown', 'Invalid OTP code'],
    ['a silent refusal', new ApiError('', 400), 'unknown', 'جایگزین'],
    ['a full disk', named('QuotaExceededError'), 'storage_full', deviceAuthMessages.storageFull],
    [
      'a missing interface',
      new Error("reading 'subtle'"),
      'webcrypto_unavailable',
      deviceAuthMessages.webcryptoUnavailable,
    ],
    [
      'a broken database',
      named('VersionError'),
      'storage_unavailable',
      deviceAuthMessages.storageUnavailable,
    ],
    ['a Persian text', new Error('کاری نشد'), 'unknown', 'کاری نشد'],
    ['an English text', new Error('boom'), 'unknown', 'جایگزین'],
  ])('%s', (_name, error, kind, message) => {
    // Compares the whole object, so a retryAfter with a value would fail here.
    expect(classifyAuthError(error, 'جایگزین')).toEqual({ kind, message });
  });

  it('waits as long as the server asks, else ten seconds', () => {
    expect(classifyAuthError(new ApiError('', 429, 12)).retryAfter).toBe(12);
    expect(classifyAuthError(new ApiError('', 429)).retryAfter).toBe(10);
  });

  it('knows the texts that end a session, with and without joiners', () => {
    expect(isSessionInvalidMessage(deviceAuthMessages.sessionInvalid)).toBe(true);
    expect(isSessionInvalidMessage('حساب شما حذف شده است.')).toBe(true);
    // The escape is a zero-width non-joiner before the space; the text matches only once it is
    // removed.
    expect(isSessionInvalidMessage('نشست\u200c ورود منقضی شد')).toBe(true);
    expect(isSessionInvalidMessage(deviceAuthMessages.network)).toBe(false);
  });
});

describe('toDeviceAuthError', () => {
  // Removes the replaced navigator, whose full storage would otherwise decide later tests.
  afterEach(() => vi.unstubAllGlobals());

  // The third column is what the caller assumes and the fourth what comes out. An AbortError
  // overrules an assumed full storage, but an UnknownError does not overrule an assumed key
  // failure.
  it.each([
    ['an unknown failure of a write', new Error('x'), 'storage_full', 'storage_full'],
    ['a database failure of a write', named('AbortError'), 'storage_full', 'storage_unavailable'],
    ['a key failure', named('UnknownError'), 'device_key', 'device_key'],
    ['a quota failure of a key', named('QuotaExceededError'), 'device_key', 'storage_full'],
  ] as const)('%s', async (_name, error, assumed, kind) => {
    expect(await toDeviceAuthError(error, assumed)).toMatchObject({ kind });
  });

  it('blames a nearly full device', async () => {
    // 0.96 of the quota is above the limit of 0.95. The error says nothing and the assumption is
    // another kind, so only the estimate can lead to this result.
    vi.stubGlobal('navigator', { storage: { estimate: async () => ({ quota: 1e9, usage: 0.96e9 }) } });
    expect(await toDeviceAuthError(new Error('x'), 'device_key')).toMatchObject({ kind: 'storage_full' });
  });
});
