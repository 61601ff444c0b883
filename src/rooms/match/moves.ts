import { getServerNow } from '#core/match/clock.ts';
import type { GameMoves } from '#runtime/board/boardProps.ts';
import { predictQuoridorMove, predictQuoridorWall } from '#runtime/rules/quoridor/quoridor.ts';
import type { GameActionIntent, GameState, TurnGameState } from '#runtime/rules/records/match.ts';
import { hasTurnStarted, isPickupOpen } from '#runtime/rules/table-arena/timing.ts';
import { canPlayCell } from '#runtime/rules/tic-tac-toe/ticTacToe.ts';
import { isStateOf } from './gameStates.ts';

interface Mover {
  /** UUID. */
  userId: string;
  /** An earlier move still waits for the server. */
  hasPending: boolean;
}

type MoveRule<Type extends keyof GameMoves> = (
  state: GameState,
  mover: Mover,
  ...move: GameMoves[Type]
) => Omit<GameActionIntent, 'type'> | false | null;

const isOnTurn = (state: TurnGameState, { userId }: Mover) =>
  state.status === 'playing' && state.currentTurnUserId === userId;

const predicted = (payload: object, predictedState: GameState | null) =>
  predictedState && { payload, predictedState };

/** When the client sends a move, and with what. The server judges it once more. */
const moveRules: { [Type in keyof GameMoves]: MoveRule<Type> } = {
  'tic_tac_toe:place': (state, { userId }, { row, col }) =>
    isStateOf(state, 'tic_tac_toe') && canPlayCell(state, userId, row, col) && { payload: { row, col } },
  'chess:move': (state, mover, { from, to, promotion }) =>
    isStateOf(state, 'chess') && isOnTurn(state, mover) && { payload: { from, to, promotion } },
  'quoridor:move': (state, { userId, hasPending }, to) =>
    isStateOf(state, 'quoridor') &&
    !hasPending &&
    predicted({ to }, predictQuoridorMove(state, userId, to, new Date(getServerNow()).toISOString())),
  'quoridor:place_wall': (state, { userId, hasPending }, wall) =>
    isStateOf(state, 'quoridor') &&
    !hasPending &&
    predicted(wall, predictQuoridorWall(state, userId, wall, new Date(getServerNow()).toISOString())),
  'football:shoot': (state, mover, { discNum, dirX, dirY, power }) =>
    isStateOf(state, 'football') &&
    state.phase === 'playing' &&
    isOnTurn(state, mover) && { payload: { discNum, dirX, dirY, power } },
  'football:choose_formation': (state, { userId }, formationId) => {
    if (!isStateOf(state, 'football') || state.status !== 'playing') return null;
    const player = state.players.find(({ id }) => id === userId);
    if (!player || state.phase !== 'choosing_formation') return null;
    const chosen = player.side === 'home' ? state.homeFormationId : state.awayFormationId;
    return chosen ? null : { payload: { formationId } };
  },
  'billiards:shoot': (state, _mover, shot) => isStateOf(state, 'billiards') && { payload: shot },
  'ludo:roll': (state, mover) =>
    isStateOf(state, 'ludo') &&
    !mover.hasPending &&
    state.phase === 'rolling' &&
    isOnTurn(state, mover) && { payload: {} },
  'ludo:move': (state, mover, tokenIndex) =>
    isStateOf(state, 'ludo') &&
    !mover.hasPending &&
    state.phase === 'moving' &&
    isOnTurn(state, mover) && { payload: { tokenIndex } },
  'hokm_pasoor:choose_trump': (state, mover, suit) =>
    isStateOf(state, 'hokm_pasoor') &&
    state.phase === 'choosing_trump' &&
    isOnTurn(state, mover) && { payload: { suit } },
  'hokm_pasoor:play': (state, mover, cardId) =>
    isStateOf(state, 'hokm_pasoor') &&
    !mover.hasPending &&
    state.phase === 'playing' &&
    isOnTurn(state, mover) && { payload: { cardId } },
  'table_arena:pickup': (state) => isStateOf(state, 'table_arena') && {},
  'table_arena:shoot': (state, mover, targetUserId) =>
    isStateOf(state, 'table_arena') &&
    isOnTurn(state, mover) &&
    hasTurnStarted(state.turnStartedAt, getServerNow()) && { payload: { targetUserId } },
  'table_arena:use_item': (state, mover, itemId) =>
    isStateOf(state, 'table_arena') &&
    isOnTurn(state, mover) &&
    isPickupOpen(state.turnStartedAt, getServerNow()) && { payload: { itemId } },
  'hot_potato:throw': (state, mover) =>
    isStateOf(state, 'hot_potato') &&
    state.bombHolderUserId === mover.userId &&
    isOnTurn(state, mover) && { payload: {} },
};

/** What to send for a move, or null when the state does not allow it. */
export function planMove<Type extends keyof GameMoves>(
  state: GameState,
  mover: Mover,
  type: Type,
  ...move: GameMoves[Type]
): GameActionIntent | null {
  const plan = moveRules[type](state, mover, ...move);
  return plan ? { type, ...plan } : null;
}
