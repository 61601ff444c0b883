/*
 * Turns a result's outcome and score into a Persian label, a signed text and a colour class.
 */
import type { GameResultRecord } from '#rules/records/progression.ts';

const outcomeLabels = { won: 'برده', lost: 'باخته', cancelled: 'کنسل کرده', draw: 'مساوی کرده' };

/** Unknown outcomes count as a draw. */
export const outcomeLabel = (outcome: GameResultRecord['outcome']) =>
  outcomeLabels[outcome] ?? outcomeLabels.draw;

/**
 * 5 becomes "+5", -3 keeps its own minus and 0 gets no sign.
 */
export const formatSignedScore = (score: number) => (score > 0 ? `+${score}` : String(score));

export function scoreColorClass(score: number): string {
  if (score === 0) return 'text-ink/70';
  return score > 0 ? 'text-[#2c8a1f]' : 'text-ember';
}
