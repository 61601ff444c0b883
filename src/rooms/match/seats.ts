/*
 * Derives from the game state and the room's member what the seats show: players, turn and name.
 */
import { findGame } from '#features/game/games.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GamePlayer, GameState } from '#rules/records/match.ts';
import type { RoomPlayer } from '#rules/records/room.ts';

export function getSeatedPlayers({ game, players }: GameState): GamePlayer[] {
  const layout = findGame(game)?.seats;
  // A third player of a versus game gets no seat.
  return layout === 'versus' ? players.slice(0, 2) : players;
}

interface SeatTurn {
  isCurrentTurn: boolean;
  /** ISO text; without it the turn mark shows no time. */
  turnStartedAt?: string;
  turnDurationSeconds: number;
}

export function getSeatTurn(state: GameState, playerId: UserId): SeatTurn {
  const mark = state.status === 'playing' ? findGame(state.game)?.turnMark(state) : null;
  // When the match is not playing or the game is unknown, there is no mark, and undefined never
  // equals a player's id.
  if (mark?.playerId !== playerId) return { isCurrentTurn: false, turnDurationSeconds: 0 };
  return {
    isCurrentTurn: true,
    turnStartedAt: mark.startedAt,
    turnDurationSeconds: mark.durationSeconds,
  };
}

export function playerDisplayName(player: GamePlayer, member: RoomPlayer | undefined): string {
  // With `||` a blank name counts as missing too: '  ' is trimmed to '' and gives way to userId.
  return member?.fullName?.trim() || player.userId;
}
