/*
 * Shows a large text with a subtitle over the board, in colours that depend on the tone. It has no
 * timer: the duration only goes to the stylesheet, and the caller decides when the banner goes.
 * Taps pass through to the board.
 */
import type { CSSProperties } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import './overlays.css';

/** How long the result banner is shown over the board. */
export const resultBannerDurationMs = 2000;

/**
 * The positive text is a size larger than the other two on narrow and wide screens alike.
 */
const tones = {
  positive: {
    glow: 'game-flash--positive',
    text: 'text-7xl sm:text-8xl text-sky-100',
    subtitle: 'text-sky-200',
  },
  negative: {
    glow: 'game-flash--negative',
    text: 'text-5xl sm:text-7xl text-rose-100',
    subtitle: 'text-rose-200',
  },
  neutral: { glow: 'game-flash--neutral', text: 'text-5xl sm:text-7xl text-white', subtitle: 'text-white' },
};

interface GameFlashOverlayProps {
  text: string;
  subtitle: string;
  tone: keyof typeof tones;
  className?: string;
  durationMs?: number;
}

/** Banner over the board for a goal, a win or a loss. The caller unmounts it after `durationMs`. */
export function GameFlashOverlay({ text, subtitle, tone, className, durationMs }: GameFlashOverlayProps) {
  const look = tones[tone];
  // 2000 becomes "2000ms"; without a duration the property is not set at all.
  const style: CSSProperties & Record<'--game-flash-duration', string | undefined> = {
    '--game-flash-duration': durationMs === undefined ? undefined : `${durationMs}ms`,
  };
  return (
    <div className={joinClasses('pointer-events-none absolute inset-0 grid place-items-center', className)}>
      <div role="status" className={joinClasses('game-flash animate-game-flash', look.glow)} style={style}>
        <p dir="auto" className={joinClasses('game-flash-text', look.text)}>
          {text}
        </p>
        <p dir="auto" className={joinClasses('text-xs font-bold tracking-[0.35em] uppercase', look.subtitle)}>
          {subtitle}
        </p>
      </div>
    </div>
  );
}
