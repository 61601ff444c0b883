// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { deleteAuthCompanionDevice } from '../rest/auth.ts';
import { deletePushWebSubscription } from '../rest/push.ts';
import {
  clearAndroidCompanionSession,
  isWebPushSupported,
  needsIosInstallForPush,
  unsubscribeWebPush,
} from './pushSignOut.ts';

// Without a factory the exports become mocks that return undefined, so nothing reaches the
// network.
vi.mock('../rest/auth.ts');
vi.mock('../rest/push.ts');

const subscription = { endpoint: 'https://push.example/1', unsubscribe: vi.fn(async () => true) };
const getSubscription = vi.fn<() => Promise<typeof subscription | null>>();

beforeEach(() => {
  vi.clearAllMocks();
  // jsdom has neither of these classes nor matchMedia, so each test gets simple fakes.
  vi.stubGlobal('Notification', class {});
  vi.stubGlobal('PushManager', class {});
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  const serviceWorker = { getRegistration: async () => ({ pushManager: { getSubscription } }) };
  Object.defineProperty(navigator, 'serviceWorker', { value: serviceWorker, configurable: true });
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  // Left in place, the wrapper's globals would make later tests run as if inside the app.
  delete window.NuvaroNative;
  delete window.NuvaroAndroid;
});

describe('push sign-out', () => {
  // Columns: subscription held by the browser, session token, expected unsubscribe calls, expected
  // server calls. Without a token the browser still unsubscribes, but the server is not told.
  it.each([
    [null, 't', 0, 0],
    [subscription, undefined, 1, 0],
    [subscription, 't', 1, 1],
  ])('in a browser with %o and token %s', async (held, token, unsubscribed, told) => {
    getSubscription.mockResolvedValue(held);
    await unsubscribeWebPush(token);
    expect(subscription.unsubscribe).toHaveBeenCalledTimes(unsubscribed);
    expect(deletePushWebSubscription).toHaveBeenCalledTimes(told);
  });

  it('clears the companion inside the Android app only', async () => {
    const clearCompanionToken = vi.fn();
    window.NuvaroAndroid = { clearCompanionToken };
    await clearAndroidCompanionSession('t');
    // The bridge alone does not count as the app; NuvaroNative has to report the platform as well.
    expect(clearCompanionToken).not.toHaveBeenCalled();
    window.NuvaroNative = { getPlatform: () => 'android' };
    // Even if the server call fails, the wrapper's token is cleared and no error comes out.
    vi.mocked(deleteAuthCompanionDevice).mockRejectedValue(new Error('offline'));
    await clearAndroidCompanionSession('t');
    expect(clearCompanionToken).toHaveBeenCalledOnce();
    expect(isWebPushSupported()).toBe(false);
  });

  it('asks iPhones for the home screen', () => {
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone');
    expect([isWebPushSupported(), needsIosInstallForPush()]).toEqual([false, true]);
    // With the same iPhone user agent, the matching media query alone turns push from unsupported
    // into supported.
    vi.stubGlobal('matchMedia', () => ({ matches: true }));
    expect([isWebPushSupported(), needsIosInstallForPush()]).toEqual([true, false]);
  });
});
