/*
 * Keeps the status of both miners for the signed-in user and lets the player collect from them. A
 * status comes first from the session cache, then from the server every 15 seconds, and is counted
 * down each second in between. Everything flows through the held state, which is written back to
 * the cache whenever it changes. Collecting updates the user's totals in the session store and
 * then reloads the status.
 */
import { useCallback, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isAppPaused } from '#core/appPause.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getGamesCollectorStatus, postGamesCollectorGems, postGamesCollectorXp } from '#core/rest/games.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';
import type { MinerType } from '#cosmetics/castleImages.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { CollectorStatus } from '#rules/records/progression.ts';
import { readSessionCache, writeSessionCache } from '../sessionCache.ts';
import { tickCollectorStatus } from './collectorStatus.ts';

const cacheName = 'collector';
const cacheLifetimeMs = 120_000;
const refreshMs = 15_000;

/** Collect from a miner and return the message for the player. */
const collections: Record<MinerType, (token: string) => Promise<string>> = {
  // The new total comes from the server's answer and replaces the stored one, so nothing is added
  // up locally.
  gem: async (token) => {
    const { collectedAmount, newGemCount } = await postGamesCollectorGems(token);
    sessionStore.getState().updateUser({ gem: newGemCount });
    return `${collectedAmount} جواهر جمع‌آوری شد!`;
  },
  xp: async (token) => {
    const { collectedAmount, newXpCount } = await postGamesCollectorXp(token);
    sessionStore.getState().updateUser({ xp: newXpCount });
    return `${collectedAmount} XP جمع‌آوری شد!`;
  },
};

const failureTexts: Record<MinerType, string> = {
  gem: 'خطا در جمع‌آوری جواهر',
  xp: 'خطا در جمع‌آوری XP',
};

/** Status of the castle's two miners, extrapolated between the server's responses. */
export function useCollectors() {
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  const isPaused = useAppPaused();
  // The status is stored with its owner, so that after a change of user the old one can be
  // recognised and hidden.
  const [held, setHeld] = useState<{ userId: UserId; status: CollectorStatus } | null>(null);

  const [collecting, setCollecting] = useState<MinerType[]>([]);

  const load = useCallback(async () => {
    const token = readSessionToken();
    if (!token || !userId || isAppPaused()) return;
    try {
      const status = await getGamesCollectorStatus(token);
      // The user may have changed during the request; the answer then belongs to someone else and
      // is dropped.
      if (sessionStore.getState().user?.id !== userId) return;
      setHeld({ userId, status });
      writeSessionCache(cacheName, userId, status);
    } catch (error) {
      if (!isAppPaused()) console.warn('Failed to load collector status:', error);
    }
  }, [userId]);

  // The cached status fills the view until the first response arrives. Pausing or changing the
  // user clears both timers, and resuming runs the whole sequence again.
  useEffect(() => {
    if (!userId || isPaused) return;
    const cached = readSessionCache<CollectorStatus>(cacheName, userId, cacheLifetimeMs);
    if (cached) setHeld({ userId, status: cached });
    void load();
    const refresh = setInterval(load, refreshMs);
    const countdown = setInterval(
      () => setHeld((last) => last && { ...last, status: tickCollectorStatus(last.status) }),
      1000,
    );
    return () => {
      clearInterval(refresh);
      clearInterval(countdown);
    };
  }, [userId, isPaused, load]);

  useEffect(() => {
    // Runs after each countdown step too, so a remount continues from the latest seconds.
    if (held) writeSessionCache(cacheName, held.userId, held.status);
  }, [held]);

  async function collect(type: MinerType) {
    const token = readSessionToken();
    if (!token) return;
    setCollecting((running) => [...running, type]);
    try {
      showToast(await collections[type](token), 'success');
      // load handles its own errors, so the failure message below appears only when collecting
      // itself failed.
      await load();
    } catch (error) {
      showFailure(error, failureTexts[type]);
    }
    // Reached after success and failure alike, which releases the button in both cases.
    setCollecting((running) => running.filter((other) => other !== type));
  }

  // Without a user and without a held status both ids are undefined and match, but the result is
  // still undefined.
  const status = held?.userId === userId ? held?.status : undefined;
  return {
    status: status && {
      ...status,
      // A second tap must not collect again during the request.
      canCollectGem: status.canCollectGem && !collecting.includes('gem'),
      canCollectXp: status.canCollectXp && !collecting.includes('xp'),
    },
    collect,
  };
}
