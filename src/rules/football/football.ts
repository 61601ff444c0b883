import type { UserId } from '../records/ids.ts';
import type { GamePlayer, TurnGameState } from '../records/match.ts';

/** "home" attacks the top goal (y below 0), "away" the bottom one. */
export type FootballSide = 'home' | 'away';

/** Position in pitch units, velocity in units per second. */
export interface FootballBody {
  x: number;
  y: number;
  vx: number;
  vy: number;
}

export interface FootballDisc extends FootballBody {
  id: string;
  side: FootballSide;
  /** Number within its side, from 1. */
  num: number;
}

/** Payload of "football:shoot". */
export interface FootballShotInput {
  discNum: number;
  /** Direction of the shot; any vector but (0, 0). */
  dirX: number;
  dirY: number;
  /** 0 to 1. */
  power: number;
}

export interface FootballLastShot extends FootballShotInput {
  /** Id of the shot, set by the server. */
  eventId?: string;
  /** Start of the turn in which it was taken; tells clients whether they have missed others. */
  turnStartedAt?: string | null;
  userId: UserId;
  /** The side that scored with the shot. */
  scoredSide?: FootballSide;
  /** The ball went directly into a goal at a kickoff, which does not count. */
  foul?: 'kickoff_goal';
}

export interface FootballPlayer extends GamePlayer {
  side: FootballSide;
  discItemId: string | null;
}

export interface FootballState extends TurnGameState {
  game: 'football';
  phase: 'choosing_formation' | 'playing';
  players: FootballPlayer[];
  /** Positions after the last shot; all velocities are 0. */
  discs: FootballDisc[];
  ball: FootballBody;
  goals: Record<FootballSide, number>;
  lastShot: FootballLastShot | null;
  pendingShot: null;
  /** ISO text: when play starts. */
  startsAt: string | null;
  pitchItemId: string | null;
  homeFormationId: string | null;
  awayFormationId: string | null;
}

/** Whether the next shot is a kickoff. */
export function isKickoffAfter(
  lastShot: Pick<FootballLastShot, 'scoredSide' | 'foul'> | null | undefined,
): boolean {
  return !lastShot || Boolean(lastShot.scoredSide) || lastShot.foul === 'kickoff_goal';
}
