/*
 * Simulates one shot on copies of the discs and the ball until they come to rest, time runs out or
 * a goal falls. createFootballShot gives the chosen disc its speed; the caller then advances the
 * returned state until `done`. Each advance is split into substeps that move the bodies, resolve
 * their contacts in a fixed order and note a goal. After a shot without a goal, discs found in a
 * goal box are moved out in a second phase before `done` is set.
 */
import { clamp, vectorLength } from '../plane.ts';
import { collideCornerEllipse, collideDiscBall, collideDiscs } from './collisions.ts';
import {
  advanceDiscEjection,
  type FootballEjectTarget,
  findEjectTargets,
  finishDiscEjection,
} from './ejection.ts';
import type { FootballBody, FootballDisc, FootballShotInput, FootballSide } from './football.ts';
import type { DiscSpinListener, FootballImpactEvent } from './impacts.ts';
import {
  footballBallRadius,
  footballDiscRadius,
  footballMaxShotSpeed,
  footballMinShotSpeed,
  footballPitchHeight,
  getFootballPitchCorners,
  type PitchCorner,
} from './pitch.ts';
import { collideBallWalls, collideDiscPosts, collideDiscWalls, reportPostHits } from './walls.ts';

/** Seconds of one step. */
export const footballFixedStep = 1 / 60;
/** A shot ends after more than this many steps in a row without movement. */
export const footballStillStepLimit = 14;
/** Seconds. */
export const footballShotTimeLimit = 10;
/**
 * Seconds after which the ejection is finished even if discs still move.
 */
export const footballEjectTimeLimit = 1.75;

/**
 * A longer call is cut to this many seconds; the rest is dropped and not made up later.
 */
const longestAdvance = 0.05;
const mostSubsteps = 9;
/**
 * Rate of exponential slowing: after one second without contacts a disc keeps e^-1.6, about 20 %,
 * of its speed.
 */
const discDamping = 1.6;
const ballDamping = 1.55;
const ballSpeedLimit = 2.3 * footballPitchHeight;
/** Units per second; slower bodies count as resting. */
const stillSpeed = 9;

/** State of one shot's simulation, which the caller advances until `done`. */
export interface FootballSimState {
  discs: FootballDisc[];
  ball: FootballBody;
  pitchCorners: readonly PitchCorner[];
  shotSide: FootballSide;
  scoredSide: FootballSide | null;
  /** Seconds simulated. */
  shotClock: number;
  /** Number of steps in a row without movement. */
  still: number;
  done: boolean;
  /** True when a disc of the shooting side has hit the ball. */
  shotTouched: boolean;
  /** Discs are being moved out of a goal box. */
  ejecting: boolean;
  /**
   * Set only while `ejecting` is true.
   */
  ejectTargets: FootballEjectTarget[] | null;
  /** Seconds since the ejection began. */
  ejectClock: number;
  /** Impacts that the caller has not processed yet. */
  sfx: FootballImpactEvent[];
}

export interface FootballShot extends FootballShotInput {
  side: FootballSide;
}

/** Null when the direction is invalid or the side has no such disc. */
export function createFootballShot(
  discs: readonly FootballDisc[],
  ball: FootballBody,
  shot: FootballShot,
  pitchItemId: string | null,
): FootballSimState | null {
  const length = vectorLength(shot.dirX, shot.dirY);
  // Copies, so that the shot leaves the caller's discs unchanged.
  const copies = discs.map((disc) => ({ ...disc }));
  const shooter = copies.find((disc) => disc.side === shot.side && disc.num === shot.discNum);
  // The negated comparison also refuses a NaN length.
  if (!(length >= 1e-6) || !shooter) return null;
  const power = clamp(shot.power, 0, 1);
  // Power 0.5 gives 60 + 0.5 * 890 = 505 units per second.
  const speed = footballMinShotSpeed + power * (footballMaxShotSpeed - footballMinShotSpeed);
  shooter.vx = (shot.dirX / length) * speed;
  shooter.vy = (shot.dirY / length) * speed;
  return {
    discs: copies,
    ball: { ...ball },
    pitchCorners: getFootballPitchCorners(pitchItemId),
    shotSide: shot.side,
    scoredSide: null,
    shotClock: 0,
    still: 0,
    done: false,
    shotTouched: false,
    ejecting: false,
    ejectTargets: null,
    ejectClock: 0,
    sfx: [],
  };
}

function fastestSpeed({ discs, ball }: FootballSimState): number {
  return discs.reduce(
    (fastest, disc) => Math.max(fastest, vectorLength(disc.vx, disc.vy)),
    vectorLength(ball.vx, ball.vy),
  );
}

function stopAll({ discs, ball }: FootballSimState): void {
  for (const body of [...discs, ball]) {
    body.vx = 0;
    body.vy = 0;
  }
}

/**
 * Moves at the old speed, then damps. Because of the exponential, the share of speed lost in a
 * step is the same however many substeps it has.
 */
function move(body: FootballBody, seconds: number, damping: number): void {
  body.x += body.vx * seconds;
  body.y += body.vy * seconds;
  const kept = Math.exp(-damping * seconds);
  body.vx *= kept;
  body.vy *= kept;
}

function integrateFootballSubstep(
  sim: FootballSimState,
  seconds: number,
  onDiscSpin: DiscSpinListener | undefined,
): void {
  const { discs, ball, pitchCorners } = sim;
  const listeners = { events: sim.sfx, onDiscSpin };
  const previousX = ball.x;
  const previousY = ball.y;
  for (const disc of discs) move(disc, seconds, discDamping);
  move(ball, seconds, ballDamping);

  // The second pass only separates overlapping discs, so it reports no impacts.
  for (const pairListeners of [listeners, { onDiscSpin }]) {
    for (let first = 0; first < discs.length; first += 1) {
      for (let second = first + 1; second < discs.length; second += 1) {
        collideDiscs(discs[first]!, discs[second]!, pairListeners);
      }
    }
  }
  for (const disc of discs) {
    if (collideDiscBall(disc, ball, sim.shotSide, listeners)) sim.shotTouched = true;
  }
  // Walls follow the disc pairs, so a disc pushed over a wall by another one is brought back in
  // the same substep.
  for (const disc of discs) {
    collideCornerEllipse(disc, footballDiscRadius, pitchCorners, disc, listeners);
    collideDiscWalls(disc, listeners);
  }
  for (const disc of discs) collideDiscPosts(disc, listeners);

  // Needs the ball's place after the move but before corners and walls shift it.
  reportPostHits(ball, previousX, previousY, listeners);
  collideCornerEllipse(ball, footballBallRadius, pitchCorners, null, listeners);
  const scoredSide = collideBallWalls(ball, listeners);
  // The remaining substeps still run after a goal; the first result stays.
  sim.scoredSide ??= scoredSide;
  const ballSpeed = vectorLength(ball.vx, ball.vy);
  if (ballSpeed > ballSpeedLimit) {
    ball.vx *= ballSpeedLimit / ballSpeed;
    ball.vy *= ballSpeedLimit / ballSpeed;
  }
}

function advanceEjection(sim: FootballSimState, seconds: number): void {
  const { discs, ball, pitchCorners } = sim;
  const targets = sim.ejectTargets ?? [];
  sim.ejectClock += seconds;
  sim.shotClock += seconds;
  const isMoving = advanceDiscEjection(discs, targets, ball, pitchCorners, seconds);
  if (isMoving && sim.ejectClock < footballEjectTimeLimit) return;
  finishDiscEjection(discs, targets, ball, pitchCorners);
  sim.ejecting = false;
  sim.ejectTargets = null;
  sim.done = true;
}

export function advanceFootballSim(
  sim: FootballSimState,
  seconds: number,
  onDiscSpin?: DiscSpinListener,
): void {
  if (sim.done) return;
  const duration = clamp(seconds, 0, longestAdvance);
  if (sim.ejecting) {
    advanceEjection(sim, duration);
    return;
  }
  // Limits the movement of a step, so that no body passes through another.
  const longestMove = 0.5 * Math.min(footballDiscRadius, footballBallRadius);
  // At 950 units per second a step of 1/60 s covers 15.8 units; with at most 5 per substep that
  // makes 4 substeps. Resting bodies still get one.
  const substeps = clamp(Math.ceil((fastestSpeed(sim) * duration) / longestMove), 1, mostSubsteps);
  for (let substep = 0; substep < substeps; substep += 1) {
    integrateFootballSubstep(sim, duration / substeps, onDiscSpin);
  }
  sim.shotClock += duration;
  // A goal ends the shot at once, without an ejection.
  if (sim.scoredSide) {
    stopAll(sim);
    sim.done = true;
    return;
  }
  // One faster step restarts the count. With the fixed step, 15 slow steps in a row, a quarter of
  // a second, end the shot.
  sim.still = fastestSpeed(sim) < stillSpeed ? sim.still + 1 : 0;
  if (sim.still <= footballStillStepLimit && sim.shotClock <= footballShotTimeLimit) return;
  stopAll(sim);
  const targets = findEjectTargets(sim.discs, sim.ball);
  if (targets.length === 0) {
    sim.done = true;
    return;
  }
  // The discs start to move out with the next call.
  sim.ejecting = true;
  sim.ejectTargets = targets;
  sim.ejectClock = 0;
  sim.still = 0;
}

/**
 * The number of substeps depends on the step's length, so runs that must agree need the same step.
 */
export function stepFootballSim(sim: FootballSimState, onDiscSpin?: DiscSpinListener): void {
  advanceFootballSim(sim, footballFixedStep, onDiscSpin);
}
