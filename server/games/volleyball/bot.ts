import type { BotDifficulty } from '#rules/records/user.ts';
import { courtHalfLength, courtHalfWidth } from '#rules/volleyball/court.ts';
import { flyOn, secondsToHeight } from '#rules/volleyball/flight.ts';
import type { BotInput } from '../../realtime/game.ts';
import type { Court } from './court.ts';
import { type CourtPlayer, playerSpeed } from './player.ts';

interface Skill {
  /** Before he follows a new course of the ball. */
  reactionSeconds: number;
  /** Largest distance from where he wants to stand, in units. */
  aimError: number;
  /** Part of the full speed. */
  pace: number;
  /** Chance of a smash. */
  smashes: number;
  /** How far from below the ball he stands to place it. */
  placing: number;
}

const skills: Record<BotDifficulty, Skill> = {
  easy: { reactionSeconds: 0.4, aimError: 0.7, pace: 0.9, smashes: 0.3, placing: 0.5 },
  medium: { reactionSeconds: 0.35, aimError: 0.55, pace: 0.9, smashes: 0.35, placing: 0.5 },
  hard: { reactionSeconds: 0.25, aimError: 0.05, pace: 1, smashes: 0.7, placing: 0.75 },
};

/** Heights of the ball's centre when it touches a standing and a jumping player. */
const touchHeight = 1.6;
const lastTouchHeight = 0.8;
const smashTouchHeight = 3;
/** Before the touch of a smash. */
const jumpLeadSeconds = 0.22;
/** A ball that lands this far outside is left alone. */
const outTolerance = 0.4;

/** What a bot has decided about the ball's present course. */
export interface BotMind {
  random: () => number;
  course: number;
  decidedAt: number;
  error: { x: number; z: number };
  placing: { x: number; z: number };
  isSmashing: boolean;
}

export const createMind = (random: () => number): BotMind => ({
  random,
  course: -1,
  decidedAt: 0,
  error: { x: 0, z: 0 },
  placing: { x: 0, z: 0 },
  isSmashing: false,
});

function decide(mind: BotMind, court: Court, { side }: CourtPlayer, { aimError, placing, smashes }: Skill) {
  const angle = mind.random() * 2 * Math.PI;
  // A serve falls straight down, on a player who stands.
  const error = Math.sqrt(mind.random()) * aimError * (court.touches === 0 ? 0.3 : 1);
  const opponents = [...court.players.values()].filter((other) => other.side !== side);
  const opponentsZ = opponents.reduce((sum, { at }) => sum + at.z, 0) / opponents.length;
  // Away from the opponents, or to any side when they stand in the middle.
  const aside = Math.abs(opponentsZ) > 0.6 ? -Math.sign(opponentsZ) : Math.sign(mind.random() - 0.5);
  mind.course = court.course;
  mind.decidedAt = court.time;
  mind.error = { x: Math.cos(angle) * error, z: Math.sin(angle) * error };
  mind.placing = { x: (mind.random() - 0.5) * placing, z: aside * mind.random() * placing };
  mind.isSmashing = mind.random() < smashes;
}

/** Where the ball comes down to this height on the player's side; null if it doesn't. */
function meetingPoint({ ball, isHeld }: Court, { side }: CourtPlayer, height: number) {
  const seconds = secondsToHeight(ball, height);
  if (seconds === null) return null;
  const { x, z } = flyOn(ball, seconds).at;
  const isOurs = side === 0 ? x < 0 : x > 0;
  return isOurs ? { x, z, seconds: isHeld ? Number.POSITIVE_INFINITY : seconds } : null;
}

/** The team's player who gets there first. */
function isNearest(court: Court, player: CourtPlayer, { x, z }: { x: number; z: number }) {
  const distanceOf = ({ at }: CourtPlayer) => Math.hypot(at.x - x, at.z - z);
  const own = distanceOf(player);
  for (const other of court.players.values()) {
    if (other.side === player.side && other !== player && distanceOf(other) < own) return false;
  }
  return true;
}

function landsOutside({ ball }: Court) {
  const { x, z } = flyOn(ball, secondsToHeight(ball, 0) ?? 0).at;
  return Math.abs(x) > courtHalfLength + outTolerance || Math.abs(z) > courtHalfWidth + outTolerance;
}

export function steerBot(
  court: Court,
  player: CourtPlayer,
  mind: BotMind,
  difficulty: BotDifficulty,
): BotInput {
  const skill = skills[difficulty];
  if (mind.course !== court.course) decide(mind, court, player, skill);
  const walkTo = (goal: { x: number; z: number }) => {
    const [x, z] = [goal.x - player.at.x, goal.z - player.at.z];
    const scale = skill.pace / Math.max(0.12, Math.hypot(x, z));
    return { moveX: x * scale, moveZ: z * scale };
  };
  if (!court.isHeld && court.time - mind.decidedAt < skill.reactionSeconds) {
    return { moveX: player.move.x, moveZ: player.move.z };
  }
  const high = mind.isSmashing ? meetingPoint(court, player, smashTouchHeight) : null;
  const isInTime =
    high !== null &&
    Math.hypot(high.x - player.at.x, high.z - player.at.z) < playerSpeed * high.seconds + 0.3;
  const meeting = isInTime
    ? high
    : (meetingPoint(court, player, touchHeight) ?? meetingPoint(court, player, lastTouchHeight));
  if (!meeting || !isNearest(court, player, meeting) || landsOutside(court)) return walkTo(player.base);
  const goal = {
    x: meeting.x + mind.error.x - mind.placing.x,
    z: meeting.z + mind.error.z - mind.placing.z,
  };
  const distance = Math.hypot(goal.x - player.at.x, goal.z - player.at.z);
  const jumps =
    mind.isSmashing && meeting.seconds < jumpLeadSeconds && distance < playerSpeed * jumpLeadSeconds + 0.2;
  return { ...walkTo(goal), jumps };
}
