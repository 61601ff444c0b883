/*
 * Builds the props of a playback slider. Pointer and arrow keys both end in `seekTo`, which limits
 * the time before it calls `onSeek`; the position shown changes when the caller passes a new
 * `currentTime`.
 */
import type { KeyboardEvent, PointerEvent } from 'react';
import { ownDrags } from '../motion/ownDrags.ts';

interface Playback {
  /** Seconds. */
  currentTime: number;
  /** Seconds; 0 while unknown. */
  duration: number;
  onSeek: (seconds: number) => void;
}

const keySteps: Partial<Record<string, number>> = { ArrowRight: 5, ArrowLeft: -5 };

/** Properties of an element that shows, from left to right, how much has been played, and seeks when pressed. */
export function seekSlider({ currentTime, duration, onSeek }: Playback) {
  const seekTo = (seconds: number) => {
    // An unknown duration blocks seeking. With 120 seconds, 118 + 5 becomes 120.
    if (duration > 0) onSeek(Math.min(duration, Math.max(0, seconds)));
  };
  const seek = (event: PointerEvent<HTMLElement>) => {
    event.stopPropagation();
    const { left, width } = event.currentTarget.getBoundingClientRect();
    // A press 50 pixels into a bar of 200 seeks to 30 of 120 seconds.
    if (width > 0) seekTo(((event.clientX - left) / width) * duration);
  };
  return {
    ref: ownDrags,
    role: 'slider',
    tabIndex: 0,
    'aria-label': 'پیشرفت پخش',
    'aria-valuemin': 0,
    'aria-valuemax': duration,
    'aria-valuenow': Math.round(currentTime),
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      // Moves keep arriving here after the pointer leaves the bar.
      event.currentTarget.setPointerCapture(event.pointerId);
      seek(event);
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      // Ignores hovering, where no button is down.
      if (event.buttons === 1) seek(event);
    },
    onKeyDown: (event: KeyboardEvent) => {
      const step = keySteps[event.key];
      if (!step) return;
      event.preventDefault();
      seekTo(currentTime + step);
    },
  };
}
