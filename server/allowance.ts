export interface AllowanceSize {
  /** What a key may spend at once after a pause. */
  burst: number;
  /** How much of it comes back each second. */
  perSecond: number;
}

/**
 * Token bucket for each key, such as a user's UUID or an address. Memory stays bounded: only keys that are not yet full
 * again are remembered. `now` returns milliseconds and may jump.
 *
 *     const uploads = createAllowance({ burst: 20, perSecond: 0.1 }, context.now);
 *     if (!uploads.spend(user.id)) throw new Refusal('...', 429, { retryAfter: uploads.secondsUntil(user.id) });
 */
export function createAllowance({ burst, perSecond }: AllowanceSize, now: () => number) {
  interface Bucket {
    left: number;
    at: number;
  }
  const refillMs = (burst / perSecond) * 1000;
  // Whoever was in neither map for a whole refill is full again, so the older map can be dropped as one.
  let recent = new Map<string, Bucket>();
  let older = new Map<string, Bucket>();
  let turnedAt = now();

  function turn(time: number) {
    const passed = time - turnedAt;
    if (passed >= 0 && passed < refillMs) return;
    turnedAt = time;
    if (passed < 0) return;
    older = passed < 2 * refillMs ? recent : new Map();
    recent = new Map();
  }

  function leftOf(key: string, time: number): number {
    const bucket = recent.get(key) ?? older.get(key);
    if (!bucket) return burst;
    // The clock was set back: without this nothing would come back until it has caught up.
    if (time < bucket.at) bucket.at = time;
    return Math.min(burst, bucket.left + ((time - bucket.at) / 1000) * perSecond);
  }

  return {
    /** False, and nothing is spent, when less than `amount` is left. An amount above the burst is always refused. */
    spend(key: string, amount = 1): boolean {
      const time = now();
      turn(time);
      const left = leftOf(key, time);
      if (left < amount) return false;
      recent.set(key, { left: left - amount, at: time });
      return true;
    },
    /** Whole seconds until `amount` can be spent; 0 when it can be now. */
    secondsUntil(key: string, amount = 1): number {
      return Math.max(0, Math.ceil((amount - leftOf(key, now())) / perSecond));
    },
  };
}

export type Allowance = ReturnType<typeof createAllowance>;
