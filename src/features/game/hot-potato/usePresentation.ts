/*
 * Turns game states into a timed presentation. Each new state passes through followState, while
 * two timers end the flight and the throw clip. Sounds follow from changes of the shown flight and
 * explosion, not from the state itself.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';
import {
  followState,
  hotPotatoPassMs,
  hotPotatoThrowClipMs,
  type Presentation,
  startPresentation,
} from './presentation.ts';
import { playBombSound } from './sounds.ts';

/** Calls `end` when `ms` have passed since the start; `end` must not depend on the render. */
function useEndAfter(ms: number, startedAt: number | undefined, end: () => void) {
  const latest = useRef(end);
  latest.current = end;
  useEffect(() => {
    if (startedAt === undefined) return;
    // Counts from startedAt, not from now: started at 1000 with ms = 500, an effect that runs at
    // 1200 waits 300. A negative rest fires at once.
    const timer = setTimeout(() => latest.current(), startedAt + ms - performance.now());
    return () => clearTimeout(timer);
  }, [startedAt, ms]);
}

/** Shows passes and explosions one after the other, each with its sound. */
export function usePresentation(state: HotPotatoState): Presentation {
  const [shown, setShown] = useState(() => startPresentation(state));
  const { explosion, flight, throwing } = shown;

  useLayoutEffect(() => {
    const now = performance.now();
    setShown((last) => followState(last, state, now));
  }, [state]);
  useEndAfter(hotPotatoPassMs, flight?.startedAt, () => {
    const now = performance.now();
    // Ending a flight runs followState again, so the current state is weighed anew without the
    // flight.
    setShown((last) => followState({ ...last, flight: null }, state, now));
  });
  useEndAfter(hotPotatoThrowClipMs, throwing?.startedAt, () =>
    setShown((last) => ({ ...last, throwing: null })),
  );

  useEffect(() => {
    if (flight) playBombSound('throw');
  }, [flight]);
  useEffect(() => {
    if (explosion) playBombSound('boom');
  }, [explosion]);
  return shown;
}
