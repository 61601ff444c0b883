/*
 * Passes key events from the window to the controls, which decide whether a key is theirs. Losing
 * focus, a visibility change, a disconnect and the effect's own cleanup all end in the same
 * release.
 */
import { useEffect } from 'react';
import type { Channel } from '#core/channel.ts';
import { type ArenaControls, isTyping } from './arenaControls.ts';

/** Steers with the keyboard while `isActive`, and lets go of everything when the page loses the player's attention. */
export function useArenaKeys(controls: ArenaControls, channel: Channel, isActive: boolean, canJump: boolean) {
  useEffect(() => {
    if (!isActive) return;
    const press = (event: KeyboardEvent) => {
      // Browser shortcuts and typed text are left alone.
      if (event.ctrlKey || event.metaKey || event.altKey || isTyping(event.target)) return;
      if (controls.press(event, canJump)) event.preventDefault();
    };
    // Unlike presses, lifts are not filtered: a key let go while Ctrl is down or a text field has
    // the focus must not stay held.
    const lift = ({ code }: KeyboardEvent) => controls.lift(code);
    const release = () => controls.release();
    window.addEventListener('keydown', press);
    window.addEventListener('keyup', lift);
    window.addEventListener('blur', release);
    document.addEventListener('visibilitychange', release);
    channel.on('disconnect', release);
    return () => {
      window.removeEventListener('keydown', press);
      window.removeEventListener('keyup', lift);
      window.removeEventListener('blur', release);
      document.removeEventListener('visibilitychange', release);
      channel.off('disconnect', release);
      // Also runs when `canJump` changes, so keys held at that moment are dropped.
      release();
    };
  }, [controls, channel, isActive, canJump]);
}
