import { integrateArenaPose } from '#rules/arenaMotion.ts';
import {
  colorFloorAirMs,
  colorFloorGraceMs,
  colorFloorLongestGraceMs,
  fallDepth,
  losesGroundAt,
} from '#rules/color-floor/falling.ts';
import type { Random } from '#rules/random.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose, SnapshotContent } from '#rules/records/realtime.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { colorFloorPositionLimit, colorFloorSpawnPose } from '#rules/sharedCharacter.ts';
import type { BotInput, PlayerInput, Tick, World, WorldEnding, WorldStart } from '../../realtime/game.ts';
import { CheckedPose, shortPose } from '../../realtime/poses.ts';
import { FloorBot } from './floorBot.ts';
import type { FloorMode } from './floorMode.ts';

/** Falling players stop here, far below everything. */
const lowest = -20;
/**
 * A fall begins this long before it is judged: phones show other players with a delay, and nobody should stand in the
 * air for longer than that.
 */
const fallenMs = 250;

/** A player's latest input may have left his page this long before the tick that judges him. */
const inputAgeMs = 100;

interface Runner {
  checked: CheckedPose;
  /** The latest pose from the player's page, until the next tick checks it. */
  claimed: ArenaPlayerPose | null;
  /** Server time of what his page showed then; null while it sends nothing. */
  seenAt: number | null;
  /** Direction of a player whose page sends no pose, such as a bot. */
  move: { x: number; z: number };
  /** Milliseconds since the epoch; null while he is in the game. */
  fellAt: number | null;
  bot: FloorBot;
}

const onFloor = (value: number) =>
  Math.min(colorFloorPositionLimit, Math.max(-colorFloorPositionLimit, value));

export class FloorWorld implements World {
  /** Everybody who started the match. */
  private readonly playerIds: UserId[];
  /** When players fell or left, milliseconds since the epoch. */
  private readonly outAt = new Map<UserId, number>();
  private readonly runners = new Map<UserId, Runner>();
  private readonly createMode: (now: number) => FloorMode;
  /** Created with the first tick, so that phases change exactly at ticks. */
  private mode: FloorMode | null = null;
  private now: number;
  /** Set once it is certain; nobody falls afterwards. */
  private decision: { winnerId: UserId | undefined } | null = null;

  constructor({ now, random, state: { players } }: WorldStart, createMode: (now: number) => FloorMode) {
    this.now = now;
    this.createMode = createMode;
    this.playerIds = players.map(({ id }) => id);
    for (const [place, id] of this.playerIds.entries()) {
      const pose = { id, ...colorFloorSpawnPose(place, players.length) };
      this.runners.set(id, createRunner(pose, now, random));
    }
  }

  private survivors() {
    return [...this.runners].filter(([, { fellAt }]) => fellAt === null);
  }

  input(userId: UserId, { moveX, moveZ, pose, seenAt }: PlayerInput) {
    const runner = this.runners.get(userId);
    if (!runner) return;
    if (pose) runner.claimed = pose;
    runner.seenAt = pose && seenAt !== undefined ? seenAt : null;
    runner.move = pose ? { x: 0, z: 0 } : { x: moveX, z: moveZ };
  }

  steer(botId: UserId, difficulty: BotDifficulty): BotInput | null {
    const runner = this.runners.get(botId);
    if (!runner || !this.mode || runner.fellAt !== null) return null;
    if (this.decision) return { moveX: 0, moveZ: 0 };
    return runner.bot.steer(runner.checked.pose, this.mode.round(this.now), difficulty, this.now);
  }

  tick({ now, seconds }: Tick) {
    this.now = now;
    this.mode ??= this.createMode(now);
    const { mode } = this;
    for (const runner of this.runners.values()) {
      if (runner.fellAt !== null) fall(runner, now);
      else if (mode.isOpen(now)) run(runner, now, seconds);
      else stand(runner, now);
    }
    this.decision ??= this.judge(mode, now);
    mode.advance(now, this.decision !== null);
  }

  /** Lets players fall; the decision comes after all who fall together. */
  private judge(mode: FloorMode, now: number) {
    for (const [id, runner] of this.survivors()) {
      if (fallsAt(runner, mode) > now) continue;
      runner.fellAt = now - fallenMs;
      this.outAt.set(id, now);
      fall(runner, now);
    }
    const [first, ...others] = this.survivors();
    // While the last player's tile is dropping he can still fall like the others, or step off in time.
    const isOpen = others.length > 0 || (first && groundLostAt(first[1], mode) <= now);
    return isOpen ? null : { winnerId: first?.[0] };
  }

  snapshot(): SnapshotContent {
    const { mode, now, runners } = this;
    if (!mode) throw new Error('The first snapshot comes with the first tick.');
    const players = Array.from(runners.values(), ({ checked }) => shortPose(checked.pose));
    return { gameSlug: 'color_floor', data: { round: mode.round(now), players } };
  }

  /** Nobody has anything left to play for once the winner is certain. */
  isOut(userId: UserId) {
    return this.decision !== null || this.outAt.has(userId);
  }

  leave(userId: UserId) {
    this.runners.delete(userId);
    if (!this.isOut(userId)) this.outAt.set(userId, this.now);
  }

  ending() {
    return this.decision && this.mode?.isOver(this.now) ? this.endingWith(this.decision.winnerId) : null;
  }

  onTimeLimit() {
    return this.endingWith(undefined);
  }

  private endingWith(winnerId: UserId | undefined): WorldEnding {
    const lasted = (id: UserId) => this.outAt.get(id) ?? Number.MAX_SAFE_INTEGER;
    const byMerit = this.playerIds.toSorted((a, b) => lasted(b) - lasted(a));
    return {
      winners: winnerId === undefined ? [] : [winnerId],
      losers: byMerit.filter((id) => id !== winnerId),
      shown: { score: Object.fromEntries(this.playerIds.map((id) => [id, id === winnerId ? 1 : 0])) },
    };
  }
}

const createRunner = (pose: ArenaPlayerPose, now: number, random: Random): Runner => ({
  checked: new CheckedPose(pose, now),
  claimed: null,
  seenAt: null,
  move: { x: 0, z: 0 },
  fellAt: null,
  bot: new FloorBot(random),
});

const groundLostAt = ({ checked }: Runner, mode: FloorMode) =>
  losesGroundAt(checked.pose, (tile) => mode.dropsAt(tile));

/** Over a slow line a player may still get away in time on his own screen. */
function fallsAt(runner: Runner, mode: FloorMode): number {
  const lostAt = groundLostAt(runner, mode);
  const canGetAway = runner.seenAt !== null && runner.seenAt < lostAt + colorFloorAirMs - inputAgeMs;
  return lostAt + (canGetAway ? colorFloorLongestGraceMs : colorFloorGraceMs);
}

function run(runner: Runner, now: number, seconds: number) {
  const { checked, claimed, move } = runner;
  runner.claimed = null;
  if (claimed) {
    const { x, z } = claimed;
    // Only the server lets players fall.
    const motion = claimed.motion === 'fall' ? 'idle' : claimed.motion;
    checked.offer({ ...claimed, x: onFloor(x), y: 0, z: onFloor(z), vy: 0, motion }, now);
  } else if (move.x === 0 && move.z === 0) {
    checked.rest(now);
  } else {
    checked.put(integrateArenaPose(checked.pose, checked.pose, move, seconds, true), now);
  }
}

function stand({ checked }: Runner, now: number) {
  checked.put({ ...checked.pose, vx: 0, vz: 0, speed: 0, motion: 'idle' }, now);
}

function fall({ checked, fellAt }: Runner, now: number) {
  const y = Math.max(lowest, -fallDepth(now - (fellAt ?? now)));
  checked.put({ ...checked.pose, vx: 0, vz: 0, speed: 0, y, motion: 'fall' }, now);
}
