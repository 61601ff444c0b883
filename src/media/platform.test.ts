/*
 * Checks version comparison, the detection of native shell, development host and iOS, and the
 * forced reload. The functions read browser globals when called, so each case stubs just the
 * globals it needs before the call.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import {
  hardReload,
  isCurrentAppVersion,
  isDevHost,
  isIos,
  isNativeShell,
  type NativeRuntime,
} from './platform.ts';

// Without this, a stubbed `window` or `navigator` would leak into the next case.
afterEach(() => vi.unstubAllGlobals());

it('compares versions without the blanks round them', () => {
  // The literal has to equal the version in package.json, from which `appVersion` is taken.
  expect(isCurrentAppVersion(' 2.0.16 ')).toBe(true);
  expect(isCurrentAppVersion('2.0.16-beta')).toBe(false);
});

/**
 * `isNativePlatform` takes precedence: its no outweighs a platform of `android`. `getPlatform`
 * counts only where that method is absent.
 */
const shells: [string, NativeRuntime | undefined, boolean][] = [
  ['no wrapper', undefined, false],
  ['a wrapper that says yes', { isNativePlatform: () => true }, true],
  ['a wrapper that says no', { isNativePlatform: () => false, getPlatform: () => 'android' }, false],
  ['an Android platform', { getPlatform: () => 'android' }, true],
  ['a web platform', { getPlatform: () => 'web' }, false],
  ['an empty object', {}, false],
];

it.each(shells)('native shell with %s', (_, NuvaroNative, expected) => {
  vi.stubGlobal('window', { NuvaroNative });
  vi.stubGlobal('location', new URL('http://localhost:4000'));
  expect(isNativeShell()).toBe(expected);
  // The host is localhost in every row, so only the shell decides the result.
  expect(isDevHost()).toBe(!expected);
});

// The two Macintosh rows differ only in touch points: more than one means iOS.
it.each([
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 18_0)', 5, true],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 5, true],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 0, false],
  ['Mozilla/5.0 (Linux; Android 15)', 5, false],
])('%s with %d touch points', (userAgent, maxTouchPoints, expected) => {
  vi.stubGlobal('navigator', { userAgent, maxTouchPoints });
  expect(isIos()).toBe(expected);
});

describe('hardReload', () => {
  it('goes on without network and caches, keeping the rest of the address', async () => {
    const replace = vi.fn();
    const href = 'https://play.example/games?tab=1&__v=5#top';
    vi.stubGlobal('location', { href, origin: 'https://play.example', replace });
    vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')));
    await hardReload();
    expect(replace).toHaveBeenCalledOnce();
    const target = new URL(replace.mock.calls[0]?.[0]);
    expect(target.searchParams.get('tab')).toBe('1');
    expect(Number(target.searchParams.get('__v'))).toBeGreaterThan(5);
    // The old `__v=5` must be replaced, not joined by a second one.
    expect(target.searchParams.getAll('__v')).toHaveLength(1);
  });
});
