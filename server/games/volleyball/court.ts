/*
 * Simulates a volleyball match in small steps and decides who scores and who wins. Each step moves
 * the players, then either holds the ball for the serve or lets it fly and checks net, players and
 * sand in that order. A landing awards the point, after which the simulation runs at the award
 * pace until the other side gets the serve. Inputs and bots only change what players intend;
 * positions change in the steps. Sounds and news of a changed course gather during a tick for the
 * next snapshot.
 */
import { gameCatalogue } from '#rules/catalogue.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { SnapshotContent, VolleyballSound } from '#rules/records/realtime.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import {
  courtHalfLength,
  courtHalfWidth,
  type VolleyballSide,
  volleyballBody,
} from '#rules/volleyball/court.ts';
import { type Flight, flyOn } from '#rules/volleyball/flight.ts';
import { awardMs, awardPace } from '#rules/volleyball/running.ts';
import type { PlayerInput, Tick, World, WorldEnding, WorldStart } from '../../realtime/game.ts';
import { shortPose } from '../../realtime/poses.ts';
import { touchesBody } from './body.ts';
import { type BotMind, createMind, steerBot } from './bot.ts';
import { type CourtPlayer, createPlayer, keepApart, movePlayer, poseOf, takeMove } from './player.ts';
import { strike } from './strike.ts';

const longestStepSeconds = 0.025;
const serveHeight = 5;
const serveDistance = 4;
/** The serve waits for a player below it, at least and at most this long. */
const leastServeSeconds = 0.8;
const mostServeSeconds = 4;
const serveReach = 1;
const secondsBetweenTouches = 0.3;
const smashHeight = 0.3;
const bounce = 0.5;
const soundSeconds = 1;
const mostSounds = 16;

const otherSide = (side: VolleyballSide): VolleyballSide => (side === 0 ? 1 : 0);

export class Court implements World {
  readonly players = new Map<UserId, CourtPlayer>();
  readonly points: [number, number] = [0, 0];
  /** Time of the simulation in seconds, which is slower while a point is shown. */
  time = 0;
  /**
   * Replaced as a whole on each change, never edited in place.
   */
  ball: Flight = { at: { x: 0, y: 0, z: 0 }, velocity: { x: 0, y: 0, z: 0 } };
  /** Changes whenever the ball gets a new course. */
  course = 0;
  /** Touches of players since the serve. */
  touches = 0;
  /** The ball hangs in the air until it is served. */
  isHeld = true;
  servingSide: VolleyballSide;
  private readonly startsAt: number;
  private heldSeconds = 0;
  /** Of the last touch or, before it, of the serve. */
  lastSide: VolleyballSide;
  /**
   * Set from the landing that scores until the next serve is placed; while it is set, no touch or
   * further point counts.
   */
  private scoringSide: VolleyballSide | null = null;
  private awardedSeconds = 0;
  private sounds: (VolleyballSound & { at: number })[] = [];
  private lastSoundId = 0;
  /**
   * Cleared at the start of each tick, so it covers only what happened during the last one.
   */
  private isNews = false;
  private readonly minds = new Map<string, BotMind>();
  private readonly random: () => number;
  /**
   * Taken once at the start and never shortened, so players who have left still appear among the
   * winners or losers.
   */
  private readonly all: { id: UserId; side: VolleyballSide }[];

  constructor({ random, startsAt, state }: WorldStart) {
    this.random = random;
    this.startsAt = startsAt;
    for (const [place, { id }] of state.players.entries()) {
      this.players.set(id, createPlayer(id, place, state.players.length));
    }
    this.all = [...this.players.values()].map(({ id, side }) => ({ id, side }));
    this.servingSide = random() < 0.5 ? 0 : 1;
    this.lastSide = this.servingSide;
    this.placeServe(this.servingSide);
  }

  input(userId: UserId, input: PlayerInput, now: number) {
    const player = this.players.get(userId);
    if (player) takeMove(player, input, now);
  }

  steer(botId: UserId, difficulty: BotDifficulty) {
    const player = this.players.get(botId);
    if (!player) return null;
    // A mind is made at the bot's first steering and kept, because its decision must last as long
    // as the ball's course.
    let mind = this.minds.get(botId);
    if (!mind) {
      mind = createMind(this.random);
      this.minds.set(botId, mind);
    }
    return steerBot(this, player, mind, difficulty);
  }

  tick({ now, seconds }: Tick) {
    this.isNews = false;
    // The small deduction absorbs rounding errors: a quotient a hair above 2 would otherwise give
    // three steps. A tick of 0.06 seconds gives 2.4, so three steps of 0.02.
    const steps = Math.ceil(seconds / longestStepSeconds - 0.001);
    for (let step = 0; step < steps; step += 1) this.advance(seconds / steps, now);
    const oldest = now - soundSeconds * 1000;
    this.sounds = this.sounds.filter(({ at }) => at > oldest).slice(-mostSounds);
  }

  private advance(seconds: number, now: number) {
    // Slows movement and flight alike while a point is shown. The award itself is measured in
    // unscaled seconds below, so its length does not depend on the pace.
    const pace = this.scoringSide === null ? 1 : awardPace;
    this.time += seconds * pace;
    for (const player of this.players.values()) {
      const sound = movePlayer(player, seconds * pace);
      if (sound) this.hear(sound, now);
      if (sound === 'jump') this.isNews = true;
    }
    // Runs after everyone has moved and before the ball is checked, so touches are judged by the
    // final positions of this step.
    keepApart([...this.players.values()]);
    if (this.isHeld) {
      // Players can already run before the start, but the serve's waiting time does not begin
      // until then.
      if (now >= this.startsAt) this.waitForServe(seconds);
      return;
    }
    // Kept from before the flight, since a crossing of the net shows only by comparing both ends
    // of the step.
    const before = this.ball.at.x;
    this.ball = flyOn(this.ball, seconds * pace);
    this.meetNet(before, now);
    if (this.scoringSide === null) this.meetPlayers(now);
    this.meetSand(now);
    if (this.scoringSide === null) return;
    this.awardedSeconds += seconds;
    if (this.awardedSeconds >= awardMs / 1000) {
      // The side that lost the point gets the ball. This reads the scoring side, so it must come
      // before that is cleared.
      this.placeServe(otherSide(this.scoringSide));
      this.scoringSide = null;
    }
  }

  private placeServe(side: VolleyballSide) {
    const x = side === 0 ? -serveDistance : serveDistance;
    // Going through turnBall also raises the course number, which makes the bots decide anew for
    // the serve.
    this.turnBall({ at: { x, y: serveHeight, z: 0 }, velocity: { x: 0, y: 0, z: 0 } });
    this.servingSide = side;
    this.lastSide = side;
    this.isHeld = true;
    this.heldSeconds = 0;
    this.touches = 0;
  }

  private waitForServe(seconds: number) {
    this.heldSeconds += seconds;
    const { at } = this.ball;
    const isReady = [...this.players.values()].some(
      (player) =>
        player.side === this.servingSide && Math.hypot(player.at.x - at.x, player.at.z - at.z) < serveReach,
    );
    // With a player of the serving side within reach, the ball drops after 0.8 seconds, otherwise
    // after 4. If he arrives only after 2 seconds, it drops at once, since the time already waited
    // counts.
    this.isHeld = this.heldSeconds < (isReady ? leastServeSeconds : mostServeSeconds);
  }

  private meetNet(before: number, now: number) {
    const { at, velocity } = this.ball;
    // True when the two ends of the step lie on different sides of x = 0. A ball that started
    // exactly on the net plane has no side to be sent back to and is left out.
    const isThrough = before < 0 !== at.x < 0 && before !== 0;
    if (!isThrough || at.y > volleyballBody.netHeight || Math.abs(at.z) > courtHalfWidth) return;
    // The ball is put back just on the side it came from, so the next step does not find it
    // crossing again. Coming from x = -0.1 at a speed of 6, it continues from -0.05 at -3.
    this.turnBall({
      at: { ...at, x: Math.sign(before) * 0.05 },
      velocity: { ...velocity, x: -velocity.x * bounce },
    });
    this.hear('surfaceHit', now);
  }

  private meetPlayers(now: number) {
    for (const player of this.players.values()) {
      // Measured in simulation time. A new player starts at negative infinity, so his first touch
      // is never held back.
      if (this.time - player.touchedAt < secondsBetweenTouches) continue;
      if (!touchesBody(this.ball.at, player.at)) continue;
      player.touchedAt = this.time;
      const striker = { ...player, smashes: player.at.y > smashHeight };
      // The count is passed before it is raised, so the first touch after a serve sees 0.
      const velocity = strike(this.ball.at, striker, this.touches);
      this.turnBall({ at: this.ball.at, velocity });
      this.touches += 1;
      this.lastSide = player.side;
      this.hear('playerHit', now);
      // At most one player touches the ball in a step; when several could, the earliest in the map
      // gets it.
      return;
    }
  }

  private meetSand(now: number) {
    const { at, velocity } = this.ball;
    if (at.y > volleyballBody.ballRadius) return;
    // A ball that has almost come to rest makes no sound, or it would be heard in step after step.
    if (velocity.y < -0.5) this.hear('surfaceHit', now);
    this.turnBall({
      at: { ...at, y: volleyballBody.ballRadius },
      velocity: { x: velocity.x * 0.7, y: -velocity.y * bounce, z: velocity.z * 0.7 },
    });
    // Later bounces still move the ball while the point is shown, but must not score again.
    if (this.scoringSide !== null) return;
    const isIn = Math.abs(at.x) <= courtHalfLength && Math.abs(at.z) <= courtHalfWidth;
    // Inside, the half it lands on loses, and the lines belong to the court. Landing at x = 5
    // therefore gives side 0 the point. Outside, the side that touched it last loses.
    const loser = isIn ? (at.x < 0 ? 0 : 1) : this.lastSide;
    this.scoringSide = otherSide(loser);
    this.points[this.scoringSide] += 1;
    this.awardedSeconds = 0;
  }

  private turnBall(flight: Flight) {
    this.ball = flight;
    this.course += 1;
    this.isNews = true;
  }

  private hear(kind: VolleyballSound['kind'], at: number) {
    this.lastSoundId += 1;
    this.sounds.push({ id: this.lastSoundId, kind, at });
  }

  /** Bounces and jumps are sent at once, so that the phones draw their exact moment. */
  needsSnapshot() {
    return this.isNews;
  }

  /**
   * Poses and input lags come from the same map, so equal positions in both lists belong to the
   * same player.
   */
  snapshot(): SnapshotContent {
    const { x, y, z } = this.ball.at;
    const round = (value: number) => Math.round(value * 1000) / 1000;
    return {
      gameSlug: 'volleyball',
      data: {
        players: Array.from(this.players.values(), (player) => shortPose(poseOf(player))),
        inputLagsMs: Array.from(this.players.values(), ({ inputLagMs }) => inputLagMs),
        ball: { x: round(x), y: round(y), z: round(z) },
        points: [...this.points],
        scoringSide: this.scoringSide,
        sounds: this.sounds.map(({ id, kind }) => ({ id, kind })),
        endsAt: this.startsAt + gameCatalogue.volleyball.matchTimeLimitSeconds * 1000,
      },
    };
  }

  leave(userId: UserId) {
    this.players.delete(userId);
  }

  ending() {
    // The match ends early only when exactly one side still has players; with both sides present,
    // or with nobody left, this gives null.
    const sides = new Set([...this.players.values()].map(({ side }) => side));
    const [side] = sides;
    return sides.size === 1 && side !== undefined ? this.wonBy(side) : null;
  }

  onTimeLimit() {
    const [red, blue] = this.points;
    return this.wonBy(red === blue ? null : red > blue ? 0 : 1);
  }

  /** `side` null is a draw, in which everybody counts as a winner. */
  private wonBy(side: VolleyballSide | null): WorldEnding {
    const [red, blue] = this.points;
    const idsOf = (isWanted: (side: VolleyballSide) => boolean) =>
      this.all.filter((player) => isWanted(player.side)).map(({ id }) => id);
    return {
      winners: idsOf((own) => side === null || own === side),
      losers: idsOf((own) => side !== null && own !== side),
      // Winners by the others' departure may have fewer points.
      teamPoints: side === 1 ? [blue, red] : [red, blue],
    };
  }
}
