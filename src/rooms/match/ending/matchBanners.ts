/*
 * Maps a match's outcome to the text, subtitle and tone of its flash overlay.
 */
import type { ComponentProps } from 'react';
import type { GameFlashOverlay } from '#board-kit/GameFlashOverlay.tsx';
import type { MatchOutcome } from './matchResult.ts';

type Banner = Pick<ComponentProps<typeof GameFlashOverlay>, 'text' | 'subtitle' | 'tone'>;

/**
 * Keyed by the outcome type, so a new outcome does not compile without a banner.
 */
export const resultBanners: Record<MatchOutcome, Banner> = {
  win: { text: 'بردی!', subtitle: 'VICTORY', tone: 'positive' },
  loss: { text: 'باختی!', subtitle: 'DEFEAT', tone: 'negative' },
  draw: { text: 'مساوی!', subtitle: 'DRAW', tone: 'neutral' },
  finished: { text: 'بازی تمام شد', subtitle: 'FULL TIME', tone: 'neutral' },
};
