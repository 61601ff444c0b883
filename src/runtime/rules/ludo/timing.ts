import { isAtLudoBase, type LudoState } from './ludo.ts';

/** All in milliseconds. */
export const ludoDiceRollMs = 720;
/** One hop of a moving token. */
export const ludoStepHopMs = 130;
/** The flight of captured tokens back to their bases. */
export const ludoCaptureFlashMs = 340;

/** How long boards show what began the running phase: a roll, or a token's way. */
export function getLudoAnimationMs({ lastMove, turnStartedAt }: LudoState): number {
  if (!lastMove || lastMove.at !== turnStartedAt) return ludoDiceRollMs;
  const hops = isAtLudoBase(lastMove.from) ? 1 : lastMove.to - lastMove.from;
  return hops * ludoStepHopMs + (lastMove.captured.length > 0 ? ludoCaptureFlashMs : 0);
}
