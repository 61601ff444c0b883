/*
 * Holds the fixed texts for the end of a match: a banner for each outcome and, for some games, a
 * sentence on how a match that ran out of time was decided.
 */
import type { ComponentProps } from 'react';
import type { GameFlashOverlay } from '#runtime/board/GameFlashOverlay.tsx';
import type { MatchOutcome } from './matchResult.ts';

type Banner = Pick<ComponentProps<typeof GameFlashOverlay>, 'text' | 'subtitle' | 'tone'>;

/**
 * Keyed by the whole outcome type, so a new outcome without a banner does not compile.
 */
export const resultBanners: Record<MatchOutcome, Banner> = {
  win: { text: 'بردی!', subtitle: 'VICTORY', tone: 'positive' },
  loss: { text: 'باختی!', subtitle: 'DEFEAT', tone: 'negative' },
  draw: { text: 'مساوی!', subtitle: 'DRAW', tone: 'neutral' },
  finished: { text: 'بازی تمام شد', subtitle: 'FULL TIME', tone: 'neutral' },
};

/** Why a match that ran out of time ended as it did, by game. */
export const timeLimitTexts: Partial<Record<string, string>> = {
  tic_tac_toe: 'زمان بازی تمام شد؛ نتیجه با تعداد راندهای برده مشخص شد',
  chess: 'زمان بازی تمام شد؛ نتیجه با ارزش مهره‌های مانده مشخص شد',
  quoridor: 'زمان بازی تمام شد؛ نتیجه با کوتاه‌ترین مسیر تا مقصد مشخص شد',
};
