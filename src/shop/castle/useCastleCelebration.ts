import { useCallback, useEffect, useRef, useState } from 'react';
import { sessionStore } from '#core/session/store.ts';
import type { ItemEffect } from '#rules/records/shop.ts';
import { uiClearedStore } from '#ui/frame/uiClearedStore.ts';
import { playCastleUpgradeSound } from './castleSound.ts';

/**
 * "focus" hides the controls around the castle, "reveal" fades in the new castle, "congrats" lists the rewards and
 * "restore" shows the controls again.
 */
type CelebrationPhase = 'idle' | 'focus' | 'reveal' | 'congrats' | 'restore';

export interface CastleCelebration {
  phase: CelebrationPhase;
  fromLevel: number;
  toLevel: number;
  /** 0 or 1; CSS animates the change. */
  revealOpacity: number;
  rewardItems: ItemEffect[];
}

const idle: CastleCelebration = {
  phase: 'idle',
  fromLevel: 1,
  toLevel: 1,
  revealOpacity: 0,
  rewardItems: [],
};

const clearingMs = 700;
const restMs = 950;
const frameMs = 32;
const fadeMs = 900;
const restoreMs = 750;

export function useCastleCelebration() {
  const [celebration, setCelebration] = useState(idle);
  const timers = useRef<ReturnType<typeof setTimeout>[]>([]);

  const cancel = useCallback(() => {
    for (const timer of timers.current) clearTimeout(timer);
    timers.current = [];
  }, []);
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
      cancel();
      uiClearedStore.getState().setUiCleared(false);
    };
  }, [cancel]);

  const change = (patch: Partial<CastleCelebration>) => setCelebration((last) => ({ ...last, ...patch }));
  const changeAfter = (delayMs: number, patch: Partial<CastleCelebration>) =>
    timers.current.push(setTimeout(() => change(patch), delayMs));

  function startCastleCelebration(toLevel: number, rewardItems: ItemEffect[]) {
    cancel();
    const { user, updateUser, refreshCurrentUser } = sessionStore.getState();
    updateUser({ castleLevel: toLevel });
    // The app shell handles a lost session.
    refreshCurrentUser().catch(() => {});
    // The answer can come after the player has gone on to another page.
    if (!isMounted.current || location.pathname !== '/games') return;
    setCelebration({
      phase: 'focus',
      fromLevel: user?.castleLevel ?? 1,
      toLevel,
      revealOpacity: 0,
      rewardItems,
    });
    uiClearedStore.getState().setUiCleared(true);

    const revealMs = clearingMs + restMs;
    changeAfter(revealMs, { phase: 'reveal' });
    changeAfter(revealMs + frameMs, { revealOpacity: 1 });
    const congratsMs = revealMs + frameMs + fadeMs;
    changeAfter(congratsMs, { phase: 'congrats', fromLevel: toLevel });
    timers.current.push(setTimeout(playCastleUpgradeSound, congratsMs));
  }

  function endCastleCelebration() {
    cancel();
    change({ phase: 'restore', revealOpacity: 0 });
    uiClearedStore.getState().setUiCleared(false);
    timers.current.push(setTimeout(() => setCelebration(idle), restoreMs));
  }

  return { celebration, startCastleCelebration, endCastleCelebration };
}
