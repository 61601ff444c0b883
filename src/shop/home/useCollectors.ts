import { useCallback, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isAppPaused } from '#core/appPause.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getGamesCollectorStatus, postGamesCollectorGems, postGamesCollectorXp } from '#core/rest/games.ts';
import { sessionStore } from '#core/session/store.ts';
import { useAppPaused } from '#core/useAppPaused.ts';
import type { CollectorStatus } from '#runtime/rules/records/progression.ts';
import { readSessionCache, writeSessionCache } from '../sessionCache.ts';
import { tickCollectorStatus } from './collectorStatus.ts';

const cacheName = 'collector';
const cacheLifetimeMs = 120_000;
const refreshMs = 15_000;

/** What the castle's two miners hold, counted on between the server's answers. */
export function useCollectors() {
  const token = useStore(sessionStore, (session) => session.token);
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  const isPaused = useAppPaused();
  const [held, setHeld] = useState<{ userId: string; status: CollectorStatus } | null>(null);

  const load = useCallback(async () => {
    if (!token || !userId || isAppPaused()) return;
    try {
      const status = await getGamesCollectorStatus(token);
      if (sessionStore.getState().user?.id !== userId) return;
      setHeld({ userId, status });
      writeSessionCache(cacheName, userId, status);
    } catch (error) {
      if (!isAppPaused()) console.warn('Failed to load collector status:', error);
    }
  }, [token, userId]);

  useEffect(() => {
    if (!token || !userId || isPaused) return;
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
  }, [token, userId, isPaused, load]);

  useEffect(() => {
    if (held) writeSessionCache(cacheName, held.userId, held.status);
  }, [held]);

  async function collectGems() {
    if (!token) return;
    try {
      const { collectedAmount, newGemCount } = await postGamesCollectorGems(token);
      showToast(`${collectedAmount} جواهر جمع‌آوری شد!`, 'success');
      sessionStore.getState().updateUser({ gem: newGemCount });
      await load();
    } catch (error) {
      showFailure(error, 'خطا در جمع‌آوری جواهر');
    }
  }

  async function collectXp() {
    if (!token) return;
    try {
      const { collectedAmount, newXpCount } = await postGamesCollectorXp(token);
      showToast(`${collectedAmount} XP جمع‌آوری شد!`, 'success');
      sessionStore.getState().updateUser({ xp: newXpCount });
      await load();
    } catch (error) {
      showFailure(error, 'خطا در جمع‌آوری XP');
    }
  }

  return { status: held?.userId === userId ? held?.status : undefined, collectGems, collectXp };
}
