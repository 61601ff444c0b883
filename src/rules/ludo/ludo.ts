import type { UserId } from '../records/ids.ts';
import type { GamePlayer, TurnGameState } from '../records/match.ts';

export const ludoTrackLength = 40;
/** Track squares between two colours' starts. */
export const ludoSquaresPerSeat = 10;
export const ludoHomeSquares = 4;
export const ludoTokensPerPlayer = 4;
/** A token's progress: up to -1 in its base, 0 to 39 on the track, 40 to 43 in its home stretch. */
export const ludoBaseProgress = -1;
export const ludoHomeStartProgress = 40;
export const ludoLastProgress = ludoTrackLength + ludoHomeSquares - 1;
export const ludoDiceMax = 6;
/** The roll that brings a token out of its base. */
export const ludoExitRoll = 6;
export const ludoDefaultSeatCount = 4;

export interface LudoToken {
  index: number;
  progress: number;
}

export interface LudoPlayer extends GamePlayer {
  /** 0 to 3. */
  colorIndex: number;
  tokens: LudoToken[];
}

export interface LudoTokenReference {
  /** UUID of the token's owner. */
  userId: UserId;
  tokenIndex: number;
}

export interface LudoLastMove extends LudoTokenReference {
  /** ISO; differs for every move. */
  at: string;
  /** Progress values. */
  from: number;
  to: number;
  captured: LudoTokenReference[];
}

export interface LudoState extends TurnGameState {
  game: 'ludo';
  phase: 'rolling' | 'moving';
  players: LudoPlayer[];
  /** The value to move with; null while rolling. */
  diceValue: number | null;
  lastRoll: { value: number; wasted: boolean } | null;
  /** Number of rolls in the match. */
  rollSequence: number;
  lastMove: LudoLastMove | null;
}

/** The part of the state that the move rules need. */
export interface LudoPosition {
  status: string;
  players: Pick<LudoPlayer, 'id' | 'colorIndex' | 'tokens'>[];
}
type LudoSeat = LudoPosition['players'][number];

export interface LudoMove {
  tokenIndex: number;
  from: number;
  to: number;
  captures: LudoTokenReference[];
}

const allSeats: readonly number[] = [0, 1, 2, 3];
export const ludoSeatsByPlayerCount: Readonly<Record<number, readonly number[]>> = {
  2: [0, 2],
  3: [0, 1, 2],
  [ludoDefaultSeatCount]: allSeats,
};

/** The colours in play; the k-th player in seat order gets the k-th. */
export function getLudoSeats(playerCount: number): readonly number[] {
  return ludoSeatsByPlayerCount[playerCount] ?? allSeats;
}

export function ludoStartSquare(color: number): number {
  return (color * ludoSquaresPerSeat + 30) % ludoTrackLength;
}

/** Where a token lands on leaving its base. */
export function ludoEntrySquare(color: number): number {
  return (ludoStartSquare(color) + 1) % ludoTrackLength;
}

/** Null for a token that is not on the track. */
export function ludoTrackSquare(color: number, progress: number): number | null {
  const isOnTrack = progress >= 0 && progress < ludoTrackLength;
  return isOnTrack ? (ludoEntrySquare(color) + progress) % ludoTrackLength : null;
}

export function isAtLudoBase(progress: number): boolean {
  return progress <= ludoBaseProgress;
}

export function isInLudoHome(progress: number): boolean {
  return progress >= ludoHomeStartProgress;
}

export function isValidLudoDice(value: unknown): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 1 && value <= ludoDiceMax;
}

export function findLudoPlayer<Player extends LudoSeat>(
  state: { players: Player[] },
  id: UserId,
): Player | null {
  return state.players.find((player) => player.id === id) ?? null;
}

export function ludoTokensOnSquare(
  state: LudoPosition,
  square: number,
): { player: LudoSeat; tokenIndex: number }[] {
  return state.players.flatMap((player) =>
    player.tokens
      .filter((token) => ludoTrackSquare(player.colorIndex, token.progress) === square)
      .map((token) => ({ player, tokenIndex: token.index })),
  );
}

/** Own tokens never share a square and are never jumped inside the home stretch; on the track they may be. */
export function isLudoHomePathBlocked(player: Pick<LudoSeat, 'tokens'>, from: number, to: number): boolean {
  return player.tokens.some(
    ({ progress }) => progress === to || (isInLudoHome(progress) && progress > from && progress < to),
  );
}

/** Null when the move is not allowed. Captures all opponents' tokens on the target square. */
export function buildLudoMove(
  state: LudoPosition,
  player: LudoSeat,
  tokenIndex: number,
  from: number,
  to: number,
): LudoMove | null {
  if (to > ludoLastProgress || isLudoHomePathBlocked(player, from, to)) return null;
  const square = ludoTrackSquare(player.colorIndex, to);
  const captures =
    square === null
      ? []
      : ludoTokensOnSquare(state, square)
          .filter((token) => token.player.id !== player.id)
          .map((token) => ({ userId: token.player.id, tokenIndex: token.tokenIndex }));
  return { tokenIndex, from, to, captures };
}

export function getLudoMoves(state: LudoPosition, playerId: UserId, dieValue: unknown): LudoMove[] {
  const player = findLudoPlayer(state, playerId);
  if (state.status !== 'playing' || !isValidLudoDice(dieValue) || !player) return [];
  return player.tokens.flatMap(({ index, progress }) => {
    const isInBase = isAtLudoBase(progress);
    if ((isInBase && dieValue !== ludoExitRoll) || progress >= ludoLastProgress) return [];
    const move = buildLudoMove(state, player, index, progress, isInBase ? 0 : progress + dieValue);
    return move ? [move] : [];
  });
}

/** The players after a move, with captured tokens back in their bases. */
export function moveLudoTokens<Player extends LudoSeat>(
  players: readonly Player[],
  moverId: UserId,
  { captures, to, tokenIndex }: LudoMove,
): Player[] {
  return players.map((player) => {
    const lost = captures.filter(({ userId }) => userId === player.id).map((token) => token.tokenIndex);
    const progressOf = ({ index, progress }: LudoToken) => {
      if (lost.includes(index)) return ludoBaseProgress;
      return player.id === moverId && index === tokenIndex ? to : progress;
    };
    return { ...player, tokens: player.tokens.map((token) => ({ ...token, progress: progressOf(token) })) };
  });
}

export const countLudoTokensHome = ({ tokens }: Pick<LudoSeat, 'tokens'>) =>
  tokens.filter(({ progress }) => isInLudoHome(progress)).length;
