import { useEffectEvent, useLayoutEffect, useState } from 'react';
import type { LudoState } from '#rules/ludo/ludo.ts';
import { playLudoSound } from './sounds.ts';
import { getLudoMoveKey, type LudoWalk, planLudoWalk } from './walk.ts';

/** Animates every new move hop by hop. */
export function useLudoWalk(state: LudoState, quarterTurns: number) {
  const moveKey = getLudoMoveKey(state.lastMove);
  /** The move of the first state is not animated. */
  const [keyAtMount] = useState(moveKey);
  const [shown, setShown] = useState<{ moveKey: string | null; walk: LudoWalk | null }>({
    moveKey,
    walk: null,
  });

  const start = useEffectEvent(() => {
    const moments = planLudoWalk(state, quarterTurns);
    const show = (index: number) => {
      const { sound, walk = null } = moments[index] ?? {};
      setShown({ moveKey, walk });
      if (sound) playLudoSound(sound, walk?.step ?? 0);
    };
    show(0);
    return moments.slice(1).map(({ atMs }, index) => setTimeout(() => show(index + 1), atMs));
  });

  // A layout effect, so that the token is not painted at its target first.
  useLayoutEffect(() => {
    if (moveKey === keyAtMount) return;
    const timers = start();
    return () => timers.forEach(clearTimeout);
  }, [moveKey, keyAtMount]);

  return {
    walk: shown.walk,
    /** True when every token is at its position in the state. */
    isAtRest: shown.walk === null && shown.moveKey === moveKey,
  };
}
