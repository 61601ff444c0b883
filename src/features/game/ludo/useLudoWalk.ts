import { useEffectEvent, useLayoutEffect, useState } from 'react';
import type { LudoState } from '#runtime/rules/ludo/ludo.ts';
import { playLudoSound } from './sounds.ts';
import { getLudoMoveKey, type LudoWalk, planLudoWalk } from './walk.ts';

/** Shows every new move hop by hop; null while all tokens stand where the state has them. */
export function useLudoWalk(state: LudoState, quarterTurns: number): LudoWalk | null {
  const [walk, setWalk] = useState<LudoWalk | null>(null);
  const moveKey = getLudoMoveKey(state.lastMove);
  /** The move that a board finds when it mounts is old news. */
  const [keyAtMount] = useState(moveKey);

  const start = useEffectEvent(() => {
    const [first, ...later] = planLudoWalk(state, quarterTurns);
    const show = ({ sound, walk }: NonNullable<typeof first>, index: number) => {
      setWalk(walk);
      if (sound) playLudoSound(sound, index);
    };
    if (first) show(first, 0);
    return later.map((moment, index) => setTimeout(() => show(moment, index + 1), moment.atMs));
  });

  // Before the screen is painted: the token must not flash up at its end.
  useLayoutEffect(() => {
    if (moveKey === keyAtMount) return;
    const timers = start();
    return () => timers.forEach(clearTimeout);
  }, [moveKey, keyAtMount]);

  return walk;
}
