import {
  courtHalfLength,
  courtHalfWidth,
  type VolleyballSide,
  volleyballBody,
} from '#rules/volleyball/court.ts';
import { type Point, secondsOverNet, velocityTo } from '#rules/volleyball/flight.ts';
import { ballReach } from './body.ts';
import { playerSpeed } from './player.ts';

export interface Striker {
  side: VolleyballSide;
  /** Feet. */
  at: Point;
  velocity: Point;
  /** Whether he has jumped high enough for a smash. */
  smashes: boolean;
}

/** The ball's centre passes the net at least this high. */
const overNet = volleyballBody.netHeight + volleyballBody.ballRadius + 0.15;
/** A lob stays in the air for this time; with every touch of a rally it gets shorter. */
const firstLobSeconds = 2.2;
const lastLobSeconds = 1.2;
const hasteByTouch = 0.1;
/** After so many touches the ball goes further to the sides with each one, so that no rally lasts a whole match. */
const touchesBeforeWide = 8;
const widenessByTouch = 0.15;
const saveSeconds = 2;
const leastSmashSeconds = 0.95;

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/**
 * Velocity of the ball after a player's touch. The ball goes to where it hits him, and where he runs: in front of him it
 * flies far, at his side it flies to this side, and behind him it rises over his own half.
 */
export function strike(ball: Point, { at, side, smashes, velocity }: Striker, touches: number): Point {
  const forward = side === 0 ? 1 : -1;
  const ahead = ((ball.x - at.x) * forward) / ballReach + (0.45 * velocity.x * forward) / playerSpeed;
  const wide = 1 + widenessByTouch * Math.max(0, touches - touchesBeforeWide);
  const aside = wide * ((ball.z - at.z) / ballReach + (0.45 * velocity.z) / playerSpeed);
  const ground = volleyballBody.ballRadius;

  if (smashes) {
    const depth = clamp(5 + 2.6 * ahead, 2.5, courtHalfLength + 0.6);
    const z = clamp(0.3 * ball.z + 6 * aside, -courtHalfWidth - 0.5, courtHalfWidth + 0.5);
    const target = { x: depth * forward, y: ground, z };
    return velocityTo(ball, target, Math.max(leastSmashSeconds, secondsOverNet(ball, target, overNet)));
  }
  const z = clamp(0.5 * ball.z + 2.6 * aside, 0.5 - courtHalfWidth, courtHalfWidth - 0.5);
  if (ahead < -0.6) {
    const x = -clamp(Math.abs(ball.x) - 1.6, 1.6, courtHalfLength - 1) * forward;
    return velocityTo(ball, { x, y: ground, z: clamp(ball.z + aside, -3.4, 3.4) }, saveSeconds);
  }
  const target = { x: clamp(4.6 + 2.8 * ahead, 2, courtHalfLength - 0.6) * forward, y: ground, z };
  const seconds = Math.max(lastLobSeconds, firstLobSeconds - hasteByTouch * touches);
  return velocityTo(ball, target, Math.max(seconds, secondsOverNet(ball, target, overNet)));
}
