import type { GamePlayer, GameState, TurnGameState } from '#runtime/rules/records/match.ts';
import type { RoomPlayer } from '#runtime/rules/records/room.ts';
import { isStateOf } from './gameStates.ts';

/** How the players' badges stand over or beside a board. */
export type SeatLayout = 'versus' | 'corners' | 'row' | 'small-row';

/** Games that are missing here show their players themselves, or none. */
const seatLayouts: Record<string, SeatLayout> = {
  tic_tac_toe: 'versus',
  chess: 'versus',
  quoridor: 'versus',
  football: 'corners',
  table_arena: 'small-row',
  hot_potato: 'small-row',
  ludo: 'small-row',
  disco_party: 'row',
};

export const getSeatLayout = (state: GameState): SeatLayout | null => seatLayouts[state.game] ?? null;

export function getSeatedPlayers(state: GameState): GamePlayer[] {
  const layout = getSeatLayout(state);
  return layout === 'versus' || layout === 'corners' ? state.players.slice(0, 2) : state.players;
}

interface SeatTurn {
  isCurrentTurn: boolean;
  /** ISO; missing: the mark shows no time. */
  turnStartedAt?: string;
  turnDurationSeconds: number;
}

const noTurn: SeatTurn = { isCurrentTurn: false, turnDurationSeconds: 0 };

function hasTurns(state: GameState): state is TurnGameState {
  return 'currentTurnUserId' in state;
}

/** Whether a state that is "playing" lets its player on turn move at all. */
function isPlayOpen(state: GameState): boolean {
  return !isStateOf(state, 'tic_tac_toe') || (!state.roundTransitionAt && !state.matchTransitionAt);
}

/** The badge shows no turn before this time. */
function getTurnStart(state: TurnGameState): string | undefined {
  const { turnStartedAt } = state;
  const startsAt = isStateOf(state, 'football') ? state.startsAt : null;
  const isKickoffLater = startsAt && (!turnStartedAt || Date.parse(startsAt) > Date.parse(turnStartedAt));
  return (isKickoffLater ? startsAt : turnStartedAt) ?? undefined;
}

export function getSeatTurn(state: GameState, playerId: string): SeatTurn {
  if (state.status !== 'playing' || !hasTurns(state) || state.game === 'disco_party') return noTurn;
  const { turnDurationSeconds } = state;
  if (isStateOf(state, 'hot_potato')) {
    return { isCurrentTurn: state.bombHolderUserId === playerId, turnDurationSeconds };
  }
  const isCurrentTurn = state.currentTurnUserId === playerId && isPlayOpen(state);
  return isCurrentTurn
    ? { isCurrentTurn, turnStartedAt: getTurnStart(state), turnDurationSeconds }
    : { isCurrentTurn, turnDurationSeconds };
}

export function getPlayerName(player: GamePlayer, member: RoomPlayer | undefined): string {
  return member?.fullName?.trim() || player.userId;
}

const placementGames = ['table_arena', 'hot_potato', 'ludo'];

/** Who has won, for the games that tell it in words. */
export function getWinnerLine(state: GameState, nameByPlayerId: ReadonlyMap<string, string>): string | null {
  if (state.status !== 'finished' || !placementGames.includes(state.game) || !hasTurns(state)) return null;
  const winnerId = state.matchWinnerUserId;
  return winnerId ? `${nameByPlayerId.get(winnerId) || 'بازیکن'} برنده شد.` : 'بازی تمام شد.';
}
