import type { UserId, UserReference } from '../records/ids.ts';
import type { TurnGameState } from '../records/match.ts';
import type { CharacterPlayer } from '../records/realtime.ts';

/** The bomb explodes this long after its fuse, as a throw may still be on its way. */
export const throwTravelMs = 450;

export interface HotPotatoPlayer extends CharacterPlayer {
  isAlive: boolean;
}

export interface HotPotatoTransfer {
  fromUserId: UserId;
  toUserId: UserId;
  /** Number of the pass, like the state's. */
  passSequence: number;
}

export interface HotPotatoExplosion {
  round: number;
  /** The victim. */
  userId: UserReference;
  /** ISO time. */
  at: string;
}

/** `turnStartedAt` is when the fuse starts to burn, `turnDurationSeconds` its length. */
export interface HotPotatoState extends TurnGameState {
  game: 'hot_potato';
  /** From 1; each round has its own fuse. */
  currentRound: number;
  players: HotPotatoPlayer[];
  bombHolderUserId: UserId | null;
  /** Number of passes in the match. */
  passSequence: number;
  lastTransfer: HotPotatoTransfer | null;
  lastExplosion: HotPotatoExplosion | null;
  /** The last seconds of the fuse, in which the bomb beeps faster. */
  beepPanicSeconds: number;
}
