// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type * as PaymentChannelModule from './paymentChannel.ts';

/**
 * Replaced before each test by a newly evaluated module: `settledChannel` lives at module level,
 * so a channel settled in one test would otherwise still be held in the next.
 */
let channelModule: typeof PaymentChannelModule;
const fetchMock = vi.fn<typeof fetch>();

beforeEach(async () => {
  // Has to come before the import below, which would otherwise return the cached module with its
  // settled channel.
  vi.resetModules();
  vi.stubGlobal('fetch', fetchMock);
  channelModule = await import('./paymentChannel.ts');
});

afterEach(() => {
  fetchMock.mockReset();
  vi.unstubAllGlobals();
  // The module itself writes this global when the file names a channel. Left in place, it would
  // answer the next test ahead of the wrapper.
  delete window.__NUVARO_PAYMENT_CHANNEL__;
  delete window.NuvaroAndroid;
  delete window.NuvaroNative;
});

describe('payment channel', () => {
  it('asks the wrapper before the file', async () => {
    window.NuvaroAndroid = { getPaymentChannel: () => 'myket' };
    await channelModule.initPaymentChannel();
    expect(fetchMock).not.toHaveBeenCalled();
    expect(channelModule.getAppSource()).toBe('myket');
  });

  it('reads the file when nothing else knows, not even a wrapper that fails', async () => {
    window.NuvaroAndroid = {
      getPaymentChannel: () => {
        // `askWrapper` turns this into null, which parses to no channel, so the file is fetched.
        throw new Error('Java exception was raised during method invocation');
      },
    };
    fetchMock.mockResolvedValue(Response.json({ paymentChannel: 'bazaar' }));
    await channelModule.initPaymentChannel();
    expect(window.__NUVARO_PAYMENT_CHANNEL__).toBe('bazaar');
    expect(channelModule.getAppSource()).toBe('bazaar');
  });

  // A 404 returns early, the page fails to parse as JSON, and `null` and "Bazaar" both parse to no
  // channel.
  it.each([
    ['a missing file', () => Promise.resolve(new Response('', { status: 404 }))],
    ['a page in its place', () => Promise.resolve(new Response('<!doctype html>'))],
    ['an empty record', () => Promise.resolve(Response.json(null))],
    ['another letter case', () => Promise.resolve(Response.json({ paymentChannel: 'Bazaar' }))],
    ['no network', () => Promise.reject(new TypeError('Failed to fetch'))],
  ])('starts without a channel after %s', async (_name, answer) => {
    fetchMock.mockImplementation(answer);
    await channelModule.initPaymentChannel();
    expect(window.__NUVARO_PAYMENT_CHANNEL__).toBeUndefined();
    expect(channelModule.getAppSource()).toBe('web');
  });

  it('tells the plain wrapper from the web', async () => {
    window.NuvaroNative = { getPlatform: () => 'android' };
    // `getAppSource` passes on only the two store names, so its "direct" comes from
    // `isNativeShell`, not from this value.
    window.__NUVARO_PAYMENT_CHANNEL__ = 'direct';
    await channelModule.initPaymentChannel();
    expect(channelModule.getAppSource()).toBe('direct');
  });
});
