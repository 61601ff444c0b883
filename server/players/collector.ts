/*
 * Tells how long a player's two miners still need and pays out what a full one holds. No timer
 * runs in between: each wait is derived from the stored time of the last collection. Collecting
 * checks that wait first, then writes the new balance and the new collection time in one put,
 * which also starts the next cycle.
 */
import type { CollectorStatus } from '#rules/records/progression.ts';
import { Refusal } from '../refusal.ts';
import type { User } from '../store/accounts.ts';
import type { Store } from '../store.ts';

/** Must match the animation of the miners. */
const gemCycleMs = 30_000;
const xpCycleMs = 50_000;
/** The client counts down by itself and may ask a little early. */
const earlyMs = 1500;

const gemsPerLevel = 1;
const xpPerLevel = 5;

/**
 * With a cycle of 30,000 ms, a collection 10 s ago leaves 20,000, and one 40 s ago gives -10,000,
 * which becomes 0. A time 5 s in the future would give 35,000, more than a cycle, and counts as
 * full.
 */
function waitOf(last: string, cycle: number, now: number): number {
  const wait = Date.parse(last) + cycle - now;
  // A longer one comes from a clock that has been set back.
  return wait > cycle ? 0 : Math.max(0, wait);
}

export function collectorStatus(user: Readonly<User>, now: number): CollectorStatus {
  // Rounded up, so that 0 appears only when nothing is left: 1 ms still shows as 1 second.
  const gemSecondsLeft = Math.ceil(waitOf(user.lastGemCollectionAt, gemCycleMs, now) / 1000);
  const xpSecondsLeft = Math.ceil(waitOf(user.lastXpCollectionAt, xpCycleMs, now) / 1000);
  return {
    gemSecondsLeft,
    xpSecondsLeft,
    canCollectGem: gemSecondsLeft === 0,
    canCollectXp: xpSecondsLeft === 0,
    gemAmount: user.gemMinerLevel * gemsPerLevel,
    xpAmount: user.xpMinerLevel * xpPerLevel,
  };
}

/**
 * A wait of exactly 1500 ms passes, 1501 is refused.
 */
const refuseEarly = (last: string, cycle: number, now: number) => {
  if (waitOf(last, cycle, now) > earlyMs) throw new Refusal('هنوز پر نشده است؛ کمی صبر کنید.', 409);
};

export function collectGems(store: Store, user: Readonly<User>, now: number) {
  refuseEarly(user.lastGemCollectionAt, gemCycleMs, now);
  const collectedAmount = user.gemMinerLevel * gemsPerLevel;
  // The next cycle starts now, not when the miner became full. Whoever returns after 90 s gets one
  // cycle's gems, not three.
  const lastGemCollectionAt = new Date(now).toISOString();
  const { gem } = store.users.put({ ...user, gem: user.gem + collectedAmount, lastGemCollectionAt });
  return { collectedAmount, newGemCount: gem };
}

export function collectXp(store: Store, user: Readonly<User>, now: number) {
  refuseEarly(user.lastXpCollectionAt, xpCycleMs, now);
  const collectedAmount = user.xpMinerLevel * xpPerLevel;
  const lastXpCollectionAt = new Date(now).toISOString();
  const { xp } = store.users.put({ ...user, xp: user.xp + collectedAmount, lastXpCollectionAt });
  return { collectedAmount, newXpCount: xp };
}
