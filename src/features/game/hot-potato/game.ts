/*
 * Describes the game to the board kit: how its page is loaded, which move a player may send, whose
 * turn is marked and which hint is shown. The functions read the state they are given and keep
 * nothing themselves.
 */
import { characterChoice } from '#board-kit/characterChoice.ts';
import type { Game } from '#board-kit/game.ts';
import { ownMedia, preloadSoundsOf } from '#board-kit/gameMedia.ts';
import { isOnTurn, winnerLine } from '#board-kit/seats/turnMarks.ts';
import type { HotPotatoState } from '#rules/hot-potato/state.ts';

/**
 * The throw takes no arguments from the board; its payload is read from the state.
 */
export type HotPotatoMoves = { 'hot_potato:throw': [] };

export const hotPotato: Game<HotPotatoState, HotPotatoMoves> = {
  board: { place: 'page', load: () => import('./Board.tsx') },
  moves: {
    // Tells a throw that is held up on its way from one of the player's next turn.
    'hot_potato:throw': (state, { userId }) =>
      state.bombHolderUserId === userId &&
      isOnTurn(state, userId) && { payload: { passSequence: state.passSequence } },
  },
  media: {
    ...ownMedia('hot-potato'),
    bundles: ['game:hot_potato', 'game:table_arena', 'game:shared_character'],
    preload: preloadSoundsOf,
  },
  isHeavy: true,
  seats: 'small-row',
  // The mark follows the bomb, not `currentTurnUserId`.
  turnMark: ({ bombHolderUserId, turnDurationSeconds }) => ({
    playerId: bombHolderUserId,
    durationSeconds: turnDurationSeconds,
  }),
  line: winnerLine,
  // Players who are out, and viewers without a seat, get no hint.
  aim: ({ players }, userId) =>
    players.some(({ id, isAlive }) => id === userId && isAlive) ? 'بمب را رد کن؛ آخرین نفر می‌برد' : null,
  hasTutorial: false,
  menuMoves: [{ label: 'پرتاب خودکار بمب', type: 'hot_potato:throw' }],
  ending: { kind: 'own', durationMs: 5000 },
  settings: [],
  items: characterChoice,
};
