// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { postAuthCompanionDevice } from '../rest/auth.ts';
import { getPushVapidPublicKey, postPushWebSubscription } from '../rest/push.ts';
import {
  ensureCompanionDeviceRegistered,
  parseCompanionPublicKeyJwk,
  startAndroidMessageService,
} from './companionDevice.ts';
import { requestWebPushPermissionAndSubscribe } from './webPush.ts';

// Without a factory every export becomes a mock that returns undefined until a test gives it a
// result. Vitest lifts these calls above the imports, so the tested modules receive the mocks too.
vi.mock('../rest/auth.ts');
vi.mock('../rest/push.ts');

const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
vi.spyOn(console, 'warn').mockImplementation(() => undefined);

beforeEach(() => {
  // Clears the recorded calls only; the silenced console methods keep their empty implementations.
  vi.clearAllMocks();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  delete window.NuvaroAndroid;
  delete window.NuvaroNative;
});

describe('the message service of the Android app', () => {
  const key = { kty: 'EC', crv: 'P-256', x: 'x', y: 'y' };
  beforeEach(() => {
    vi.useFakeTimers();
    window.NuvaroNative = { getPlatform: () => 'android' };
    vi.mocked(postAuthCompanionDevice).mockResolvedValue({ companionToken: 'companion' });
  });

  // The private part `d` is dropped from a good key. Another key type, another curve or a
  // coordinate that is no string gives null. The text "null" parses, but taking fields from it
  // throws, and the empty text is a syntax error; both end in the same catch.
  it.each([
    [JSON.stringify({ ...key, d: 'secret' }), key],
    [JSON.stringify({ kty: 'RSA', n: 'n', e: 'e' }), null],
    [JSON.stringify({ ...key, crv: 'P-384' }), null],
    [JSON.stringify({ ...key, y: 1 }), null],
    ['null', null],
    ['', null],
  ])('takes the key %s as %o', (text, expected) => {
    expect(parseCompanionPublicKeyJwk(text)).toEqual(expected);
  });

  it('gets its token as soon as the wrapper is ready', async () => {
    const setCompanionToken = vi.fn();
    const startMessageService = vi.fn();
    const registering = ensureCompanionDeviceRegistered('t', 'user');
    const starting = startAndroidMessageService();
    // Both calls look every 300 ms and have found nothing up to 1800 ms. The service gives up
    // after 10 waits, at 3000 ms, so neither has stopped when the bridge appears. The next look,
    // at 2100 ms, falls within the 400 ms advanced below.
    await vi.advanceTimersByTimeAsync(2000);
    window.NuvaroAndroid = {
      getCompanionPublicKeyJwk: () => JSON.stringify(key),
      setCompanionToken,
      startMessageService,
    };
    await vi.advanceTimersByTimeAsync(400);
    expect(await registering).toBe(true);
    await starting;
    const { origin } = location;
    // Both addresses must be absolute, because the wrapper's service uses them without a page to
    // resolve them against.
    expect(setCompanionToken).toHaveBeenCalledExactlyOnceWith('companion', `${origin}/api`, origin, 'user');
    expect(startMessageService).toHaveBeenCalledOnce();
  });

  it('is given up when the wrapper never offers it or the server refuses', async () => {
    const registering = ensureCompanionDeviceRegistered('t', 'user');
    // 20 waits of 300 ms make 6000 ms, when the last look returns null. The missing key is then
    // read as an empty text, so the registration ends before the server is asked.
    await vi.advanceTimersByTimeAsync(6000);
    expect(await registering).toBe(false);
    expect(postAuthCompanionDevice).not.toHaveBeenCalled();
    window.NuvaroAndroid = {
      getCompanionPublicKeyJwk: () => JSON.stringify(key),
      setCompanionToken: vi.fn(),
    };
    vi.mocked(postAuthCompanionDevice).mockRejectedValue(new Error('no'));
    // The bridge is there at the first look, so no timer has to be advanced.
    expect(await ensureCompanionDeviceRegistered('t', 'user')).toBe(false);
    // Exactly one log entry: the refusal is logged, while the wrapper that never appeared is not.
    expect(error).toHaveBeenCalledExactlyOnceWith('[companion] failed to register device', expect.any(Error));
  });
});

describe('web push', () => {
  // Browsers hand out a subscription's key as an ArrayBuffer, so the fake does as well.
  const keyOf = (text: string) => new TextEncoder().encode(text).buffer;
  const createSubscription = (key: string) => ({
    options: { applicationServerKey: keyOf(key) },
    unsubscribe: vi.fn(async () => true),
    toJSON: () => ({ endpoint: `https://push.example/${key}`, keys: { p256dh: 'p', auth: 'a' } }),
  });
  const getSubscription = vi.fn();
  const subscribe = vi.fn();

  beforeEach(() => {
    vi.stubGlobal('PushManager', class {});
    vi.stubGlobal('matchMedia', () => ({ matches: false }));
    vi.stubGlobal('Notification', { permission: 'granted' });
    const registration = { pushManager: { getSubscription, subscribe } };
    // `register` returns nothing here, since the code takes the registration from `ready`.
    const serviceWorker = { register: vi.fn(), ready: Promise.resolve(registration) };
    Object.defineProperty(navigator, 'serviceWorker', { value: serviceWorker, configurable: true });
    // This is "a2V5", which decodes to the same three bytes that keyOf('key') holds.
    vi.mocked(getPushVapidPublicKey).mockResolvedValue({ publicKey: btoa('key').replaceAll('=', '') });
    subscribe.mockImplementation(async () => createSubscription('key'));
    getSubscription.mockResolvedValue(null);
  });
  const endpoints = () => vi.mocked(postPushWebSubscription).mock.calls.map(([, { endpoint }]) => endpoint);

  // "old" is as long as "key", so only the comparison byte by byte tells them apart. The endpoint
  // is posted in each case, also when the held subscription is kept and nothing new is subscribed.
  it.each([
    ['no subscription', null, 1],
    ['its own', createSubscription('key'), 0],
    ["one for the server's earlier key", createSubscription('old'), 1],
  ])('with %s tells the server of one that works', async (_case, held, subscribed) => {
    getSubscription.mockResolvedValue(held);
    expect(await requestWebPushPermissionAndSubscribe('t')).toBe('subscribed');
    expect(subscribe).toHaveBeenCalledTimes(subscribed);
    expect(endpoints()).toEqual(['https://push.example/key']);
  });

  // Each step changes the globals that the steps before it left behind, so their order matters.
  it('says why there is none', async () => {
    vi.mocked(getPushVapidPublicKey).mockResolvedValue({ publicKey: '' });
    expect(await requestWebPushPermissionAndSubscribe('t')).toBe('failed');
    // A question that throws or rejects counts as a failure, not as the user's refusal.
    vi.stubGlobal('Notification', { permission: 'default', requestPermission: () => Promise.reject('no') });
    expect(await requestWebPushPermissionAndSubscribe('t')).toBe('failed');
    vi.stubGlobal('Notification', { permission: 'denied' });
    expect(await requestWebPushPermissionAndSubscribe('t')).toBe('denied');
    vi.stubGlobal('matchMedia', undefined);
    window.NuvaroNative = { getPlatform: () => 'android' };
    // The permission is still denied from the step above, so this answer shows that support is
    // checked before permission.
    expect(await requestWebPushPermissionAndSubscribe('t')).toBe('unsupported');
    expect(endpoints()).toEqual([]);
  });
});
