/** Every sound of the project: where it lies and what makes it. */
import { checkmate, invalidAction, pawnJump, pawnStep, wallPickup, wallPlacement } from './effects/board.ts';
import { castleUpgrade, playerLeft, yourTurn } from './effects/cues.ts';
import { capture, click, move } from './effects/table.ts';
import { appTheme } from './music/app-theme.ts';
import { forgottenMemories } from './music/forgotten-memories.ts';
import type { Score } from './synth/score.ts';
import type { Wave } from './synth/wave.ts';

const game = (folder: string) => `src/features/game/${folder}/download`;

/** One piece may lie in several places; every game carries its own files. */
export const music: { make: () => Score; to: string[] }[] = [
  { make: appTheme, to: ['src/assets/sound/app-theme.mp3'] },
  {
    make: forgottenMemories,
    to: [`${game('chess')}/audio/forgotten-memories.mp3`, `${game('quoridor')}/audio/forgotten-memories.mp3`],
  },
];

/** The extension decides the format. */
export const effects: Record<string, Record<string, () => Wave>> = {
  'src/assets/sound': {
    'click.wav': click,
    'player-left.wav': playerLeft,
    'castle-upgrade.wav': castleUpgrade,
  },
  [`${game('chess')}/audio`]: {
    'chess-move.wav': move,
    'chess-capture.wav': capture,
    'chess-checkmate.wav': checkmate,
  },
  [`${game('quoridor')}/audio`]: {
    'pawn-step-a.wav': () => pawnStep('a', 410),
    'pawn-step-b.wav': () => pawnStep('b', 455),
    'pawn-jump.wav': pawnJump,
    'wall-pickup.wav': wallPickup,
    'wall-placement.wav': wallPlacement,
    'invalid-action.wav': invalidAction,
    'your-turn.wav': yourTurn,
  },
};
