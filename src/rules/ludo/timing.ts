import { isAtLudoBase, type LudoState } from './ludo.ts';

/** All in milliseconds. */
export const ludoDiceRollMs = 720;
/** One hop of a moving token. */
export const ludoStepHopMs = 130;
/** Duration of captured tokens' return to their bases. */
export const ludoCaptureFlashMs = 340;

/** Duration of the animation that starts the current phase: a roll or a move. */
export function getLudoAnimationMs({ lastMove, turnStartedAt }: LudoState): number {
  if (!lastMove || lastMove.at !== turnStartedAt) return ludoDiceRollMs;
  const hops = isAtLudoBase(lastMove.from) ? 1 : lastMove.to - lastMove.from;
  return hops * ludoStepHopMs + (lastMove.captured.length > 0 ? ludoCaptureFlashMs : 0);
}
