/*
 * Tests the small pure helpers of the home screen together with the castle's progress and the
 * session cache. The cache test replaces sessionStorage and the clock by hand and restores both at
 * its end, while the other tests need no setup.
 */
import { describe, expect, it, test, vi } from 'vitest';
import type { CastleRequirements } from '#rules/records/progression.ts';
import { castleProgress } from '../castle/castleProgress.ts';
import { readSessionCache, writeSessionCache } from '../sessionCache.ts';
import { filterChangelogForStore } from './changelogLines.ts';
import { tickCollectorStatus } from './collectorStatus.ts';

/**
 * The numbers stay at 1 and 2 even when the flag is true, so the cases show that progress follows
 * hasEnoughLevel and not a comparison of levels.
 */
const level = (hasEnoughLevel: boolean) => ({ userLevel: 1, requiredLevel: 2, hasEnoughLevel });
const game = (hasEnoughLevel: boolean) => ({
  gameId: 'g',
  slug: 'chess',
  gameName: 'Chess',
  ...level(hasEnoughLevel),
});

// The player level counts as one more requirement beside the games: two of three games plus the
// level make 3 of 4, which is 75 percent. At the maximum level the progress is 100 but isReady is
// false, as no upgrade is left.
test.each<[string, Partial<CastleRequirements>, number, string, boolean]>([
  [
    'two games of three and the player level',
    { items: [game(true), game(true), game(false)], playerLevel: level(true) },
    75,
    '3/4',
    false,
  ],
  ['all games, no player level asked', { items: [game(true)] }, 100, 'آماده ارتقا', true],
  ['nothing asked', {}, 100, 'آماده ارتقا', true],
  ['the last level', { isMaxLevel: true }, 100, 'تکمیل شده', false],
])('castle progress with %s', (_, requirements, progressPercent, progressLabel, isReady) => {
  const asked = { isMaxLevel: false, nextLevel: 2, items: [], playerLevel: null, ...requirements };
  expect(castleProgress(asked)).toMatchObject({ progressPercent, progressLabel, isReady });
});

it('counts a miner down until it can be collected', () => {
  const status = {
    gemSecondsLeft: 1,
    xpSecondsLeft: 30,
    canCollectGem: false,
    canCollectXp: false,
    gemAmount: 1,
    xpAmount: 5,
  };
  expect(tickCollectorStatus(status)).toMatchObject({
    gemSecondsLeft: 0,
    canCollectGem: true,
    canCollectXp: false,
  });
});

test('the cache of the tab keeps a value for its lifetime and survives broken entries', () => {
  const kept = new Map<string, string>();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
  });
  // Must come before the write, so that the saving time is taken from the fake clock.
  vi.useFakeTimers();
  writeSessionCache('castle-req-v2', 'user:1', { isMaxLevel: false });
  vi.advanceTimersByTime(600_000);
  // The lifetime is inclusive: after exactly 600,000 ms the value is still returned, and one
  // millisecond later it is null.
  expect(readSessionCache('castle-req-v2', 'user:1', 600_000)).toEqual({ isMaxLevel: false });
  vi.advanceTimersByTime(1);
  expect(readSessionCache('castle-req-v2', 'user:1', 600_000)).toBeNull();
  // Unparsable JSON, JSON without an object, and a saving time that is not a number must each read
  // as null instead of throwing.
  for (const broken of ['{', 'null', '{"value":1,"savedAt":"now"}']) {
    kept.set('nuvaro:cache:castle-req-v2:user:1', broken);
    expect(readSessionCache('castle-req-v2', 'user:1', 600_000)).toBeNull();
  }
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('release notes', () => {
  const hostNames = ['nuvaro.example', 'up.example'];
  // The flags tell whether the line survives in bazaar and in myket; each store may name itself
  // but not the other.
  test.each<[string, boolean, boolean]>([
    ['شطرنج بهتر شد', true, true],
    ['در کافه بازار هم هستیم', true, false],
    ['در کافه‌بازار هم هستیم', true, false],
    ['در مایکت هم هستیم', false, true],
    ['دانلود از سایت', false, false],
    ['از UP.example بگیرید', false, false],
    ['فایل apk تازه', false, false],
    ['نسخه مستقیم آماده شد', false, false],
    ['در Google Play', false, false],
  ])('%s', (line, isInBazaar, isInMyket) => {
    // The harmless first line keeps the result from becoming empty, so the replacement text does
    // not come into play.
    const lines = ['همیشه', line];
    expect(filterChangelogForStore(lines, 'bazaar', hostNames).includes(line)).toBe(isInBazaar);
    expect(filterChangelogForStore(lines, 'myket', hostNames).includes(line)).toBe(isInMyket);
    expect(filterChangelogForStore(lines, 'web', hostNames)).toEqual(lines);
  });

  it('says something even when no line may be shown', () => {
    expect(filterChangelogForStore(['دانلود از سایت'], 'myket', hostNames)).toEqual([
      'بهبود عملکرد و رفع اشکال.',
    ]);
    expect(filterChangelogForStore([' '], 'web', hostNames)).toEqual([' ']);
  });
});
