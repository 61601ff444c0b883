/*
 * Describes ludo to the board kit: how the board is loaded, when each of the two moves may be sent
 * and with which payload, and how players are shown. A move's function gives false while another
 * move is pending, in the wrong phase or out of turn.
 */
import type { Game } from '#board-kit/game.ts';
import { boardGameMedia } from '#board-kit/gameMedia.ts';
import { isOnTurn, markTurn, winnerLine } from '#board-kit/seats/turnMarks.ts';
import { getLudoSeats, type LudoState } from '#rules/ludo/ludo.ts';
import { seatOf } from '../lobbySeats.ts';

export type LudoMoves = { 'ludo:roll': []; 'ludo:move': [tokenIndex: number] };

const ludoColorTextClasses = [
  'text-[#E23B3B]!',
  'text-[#3B82F6]!',
  'text-[#F0AE12]!',
  'text-[#3ECD54]!',
] as const;

export const ludo: Game<LudoState, LudoMoves> = {
  board: { place: 'play-area', load: () => import('./Board.tsx') },
  moves: {
    'ludo:roll': (state, { userId, hasPending }) =>
      !hasPending && state.phase === 'rolling' && isOnTurn(state, userId) && { payload: {} },
    'ludo:move': (state, { userId, hasPending }, tokenIndex) =>
      !hasPending && state.phase === 'moving' && isOnTurn(state, userId) && { payload: { tokenIndex } },
  },
  media: boardGameMedia('ludo'),
  isHeavy: false,
  seats: 'small-row',
  turnMark: markTurn,
  line: winnerLine,
  hasTutorial: true,
  ending: { kind: 'none' },
  timeLimitText: 'زمان بازی تمام شد؛ نتیجه از روی مهره‌های رسیده به ستون رنگی و راهی که بقیه رفته‌اند حساب شد',
  settings: [],
  items: null,
  nameClass(room, member) {
    // Sorts a copy, so the room's own list keeps its order. The member's rank by seat picks an
    // entry of getLudoSeats; a member who is not in the list has rank -1 and gets colour 0.
    const bySeat = [...room.players].sort((a, b) => seatOf(room, a) - seatOf(room, b));
    return ludoColorTextClasses[getLudoSeats(room.players.length)[bySeat.indexOf(member)] ?? 0];
  },
};
