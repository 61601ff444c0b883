/*
 * Schedules the planned sounds as timers whenever the state or the user changes, comparing with
 * the state remembered from the last run. Unmounting cancels what has not sounded yet.
 */
import { useEffect, useRef } from 'react';
import type { HokmState } from '#rules/hokm/hokm.ts';
import type { UserId } from '#rules/records/ids.ts';
import { planHokmSounds } from './soundPlan.ts';
import { playHokmSound, preloadHokmSounds, useHokmMusic } from './sounds.ts';

/** Plays the sounds of each state change, and music during the match. */
export function useHokmSoundDirector(state: HokmState, userId: UserId | null) {
  const heard = useRef<HokmState | null>(null);
  const timers = useRef(new Set<ReturnType<typeof setTimeout>>());
  useHokmMusic(state.status === 'playing');

  useEffect(() => {
    preloadHokmSounds();
    const running = timers.current;
    return () => {
      for (const timer of running) clearTimeout(timer);
      running.clear();
      // Makes a remount count as a first state, so the old last card is not heard again.
      heard.current = null;
    };
  }, []);

  useEffect(() => {
    const before = heard.current;
    heard.current = state;
    for (const { delay, factor, sound } of planHokmSounds(before, state, userId)) {
      const timer = setTimeout(() => {
        // Keeps the set to timers still pending.
        timers.current.delete(timer);
        playHokmSound(sound, factor);
      }, delay);
      timers.current.add(timer);
    }
  }, [state, userId]);
}
