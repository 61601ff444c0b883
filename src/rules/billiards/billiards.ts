import { footballBallRadius } from '../football/pitch.ts';
import { vectorLength } from '../plane.ts';
import type { UserId } from '../records/ids.ts';
import type { GameState, TurnGameState } from '../records/match.ts';

/** Size of the playing area in table units; y increases from the top rail to the bottom one. */
export const billiardsTableWidth = 280;
export const billiardsTableHeight = 560;
export const billiardsBallRadius = footballBallRadius;
export const billiardsPockets: readonly BilliardsPocket[] = [
  { x: 0, y: 0 },
  { x: billiardsTableWidth, y: 0 },
  { x: 0, y: billiardsTableHeight / 2 },
  { x: billiardsTableWidth, y: billiardsTableHeight / 2 },
  { x: 0, y: billiardsTableHeight },
  { x: billiardsTableWidth, y: billiardsTableHeight },
];
/** A ball is pocketed when its centre is this close to the pocket's centre. */
export const billiardsPocketRadius = 18;
export const billiardsStepsPerSecond = 120;
export const billiardsFrictionPerStep = Math.exp(-1.55 / billiardsStepsPerSecond);

const stopSpeed = 3;
const railRestitution = 0.86;
const ballImpulseFactor = 0.97;
/** Speed of the cue ball at power 1, units per second. */
const cueSpeed = 1350;

export interface BilliardsPocket {
  x: number;
  y: number;
}

export interface BilliardsBall {
  /** 0 is the cue ball; 1 to 7 are the first player's, 9 to 15 the second's. */
  number: number;
  x: number;
  y: number;
  /** Units per second. */
  vx: number;
  vy: number;
}

/** Payload of "billiards:shoot". */
export interface BilliardsShot {
  /** Direction of the cue ball, in radians. */
  angle: number;
  /** 0 to 1. */
  power: number;
}

export interface BilliardsLastShot extends BilliardsShot {
  /** The balls before the shot. */
  balls: BilliardsBall[];
  /** Number of simulation steps of the shot. */
  steps: number;
}

export interface BilliardsState extends TurnGameState {
  game: 'billiards';
  /** Without pocketed balls. */
  balls: BilliardsBall[];
  lastShot: BilliardsLastShot | null;
  /** Number of own pocketed balls by user UUID. */
  score: Record<UserId, number>;
}

/** Whether a ball belongs to the first (0) or second (1) player. */
export function isBilliardsBallOf(playerIndex: number, number: number): boolean {
  return playerIndex === 0 ? number >= 1 && number <= 7 : number >= 9;
}

export function isBilliardsState(state: GameState | null | undefined): state is BilliardsState {
  return state?.game === 'billiards';
}

/** State of one shot's simulation, which the caller advances. */
export interface BilliardsSimState {
  balls: BilliardsBall[];
  /** Numbers of the pocketed balls, in order. */
  pocketed: number[];
  /** Number of the first ball that the cue ball hit. */
  firstContact: number | null;
}

export type BilliardsSoundListener = (kind: 'pocket' | 'rail' | 'ball', speed: number) => void;
export type BilliardsPocketListener = (ball: BilliardsBall, pocket: BilliardsPocket) => void;

const rackRows: readonly number[][] = [[1], [9, 2], [3, 8, 10], [11, 4, 12, 5], [6, 13, 7, 14, 15]];
const rackApex = { x: billiardsTableWidth / 2, y: 150 };
export const billiardsCueSpot = { x: billiardsTableWidth / 2, y: 410 };

/** Initial position of the balls. */
export function createBilliardsRack(): BilliardsBall[] {
  const spacing = 2 * billiardsBallRadius + 0.2;
  const racked = rackRows.flatMap((numbers, row) =>
    numbers.map((number, index) => ({
      number,
      x: rackApex.x + (index - row / 2) * spacing,
      y: rackApex.y - row * spacing * Math.sin(Math.PI / 3),
      vx: 0,
      vy: 0,
    })),
  );
  return [{ number: 0, ...billiardsCueSpot, vx: 0, vy: 0 }, ...racked];
}

export function createBilliardsShot(
  balls: readonly BilliardsBall[],
  { angle, power }: BilliardsShot,
): BilliardsSimState {
  const speed = power * cueSpeed;
  return {
    balls: balls.map((ball) =>
      ball.number === 0 ? { ...ball, vx: Math.cos(angle) * speed, vy: Math.sin(angle) * speed } : { ...ball },
    ),
    pocketed: [],
    firstContact: null,
  };
}

function findPocket(ball: BilliardsBall): BilliardsPocket | undefined {
  return billiardsPockets.find(
    (pocket) => vectorLength(pocket.x - ball.x, pocket.y - ball.y) <= billiardsPocketRadius,
  );
}

/** Moves a ball back inside the rails and reverses its velocity if it points outwards. */
function bounceOffRails(ball: BilliardsBall, onSound: BilliardsSoundListener | undefined): void {
  const { x, y } = ball;
  if (x < billiardsBallRadius || x > billiardsTableWidth - billiardsBallRadius) {
    onSound?.('rail', Math.abs(ball.vx));
    const isLeft = x < billiardsBallRadius;
    ball.x = isLeft ? billiardsBallRadius : billiardsTableWidth - billiardsBallRadius;
    ball.vx = (isLeft ? 1 : -1) * railRestitution * Math.abs(ball.vx);
  }
  if (y < billiardsBallRadius || y > billiardsTableHeight - billiardsBallRadius) {
    onSound?.('rail', Math.abs(ball.vy));
    const isTop = y < billiardsBallRadius;
    ball.y = isTop ? billiardsBallRadius : billiardsTableHeight - billiardsBallRadius;
    ball.vy = (isTop ? 1 : -1) * railRestitution * Math.abs(ball.vy);
  }
}

function collideBalls(
  sim: BilliardsSimState,
  a: BilliardsBall,
  b: BilliardsBall,
  onSound: BilliardsSoundListener | undefined,
): void {
  const distance = vectorLength(b.x - a.x, b.y - a.y);
  if (distance >= 2 * billiardsBallRadius) return;
  const nx = distance === 0 ? 1 : (b.x - a.x) / distance;
  const ny = distance === 0 ? 0 : (b.y - a.y) / distance;
  const push = (2 * billiardsBallRadius - distance) / 2;
  a.x -= nx * push;
  a.y -= ny * push;
  b.x += nx * push;
  b.y += ny * push;
  const closing = (a.vx - b.vx) * nx + (a.vy - b.vy) * ny;
  if (closing <= 0) return;
  onSound?.('ball', closing);
  if (sim.firstContact === null && (a.number === 0 || b.number === 0)) {
    sim.firstContact = a.number === 0 ? b.number : a.number;
  }
  const impulse = ballImpulseFactor * closing;
  a.vx -= impulse * nx;
  a.vy -= impulse * ny;
  b.vx += impulse * nx;
  b.vy += impulse * ny;
}

/** Advances a shot by one step; returns whether a ball is still moving. */
export function stepBilliards(
  sim: BilliardsSimState,
  onSound?: BilliardsSoundListener,
  onPocket?: BilliardsPocketListener,
): boolean {
  const droppedBefore = sim.pocketed.length;
  for (const ball of sim.balls) {
    ball.x += ball.vx / billiardsStepsPerSecond;
    ball.y += ball.vy / billiardsStepsPerSecond;
    const pocket = findPocket(ball);
    if (pocket) {
      sim.pocketed.push(ball.number);
      onSound?.('pocket', vectorLength(ball.vx, ball.vy));
      onPocket?.(ball, pocket);
    } else {
      bounceOffRails(ball, onSound);
    }
  }
  if (sim.pocketed.length > droppedBefore) {
    sim.balls = sim.balls.filter((ball) => !sim.pocketed.includes(ball.number));
  }
  const { balls } = sim;
  for (let first = 0; first < balls.length; first += 1) {
    for (let second = first + 1; second < balls.length; second += 1) {
      collideBalls(sim, balls[first]!, balls[second]!, onSound);
    }
  }
  let isRolling = false;
  for (const ball of balls) {
    ball.vx *= billiardsFrictionPerStep;
    ball.vy *= billiardsFrictionPerStep;
    if (vectorLength(ball.vx, ball.vy) >= stopSpeed) {
      isRolling = true;
    } else {
      ball.vx = 0;
      ball.vy = 0;
    }
  }
  return isRolling;
}
