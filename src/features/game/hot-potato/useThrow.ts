import { useEffect, useState } from 'react';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import { explosionKeyOf } from './presentation.ts';

/** Without an answer for so long, the player may try again. */
const hotPotatoThrowRetryMs = 2500;

/** Whether the bomb was thrown and the answer is not there yet, and the function that throws it. */
export function useThrow(
  state: HotPotatoState,
  send: () => void,
): [isThrown: boolean, throwBomb: () => void] {
  const situation = `${state.bombHolderUserId} ${state.passSequence} ${explosionKeyOf(state)}`;
  const [thrownIn, setThrownIn] = useState<string | null>(null);
  useEffect(() => {
    if (thrownIn === null) return;
    const timer = setTimeout(() => setThrownIn(null), hotPotatoThrowRetryMs);
    return () => clearTimeout(timer);
  }, [thrownIn]);
  const throwBomb = () => {
    setThrownIn(situation);
    send();
  };
  return [thrownIn === situation, throwBomb];
}
