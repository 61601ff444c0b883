/*
 * Steers one player towards the computed landing point of the ball, blurred by an error drawn once
 * for each course. The closure keeps the last course, when it was first seen and its error between
 * calls, so an instance serves one player in one match.
 */
import type { Random } from '#rules/random.ts';
import { volleyballBody } from '#rules/volleyball/court.ts';
import { flyOn, secondsToHeight } from '#rules/volleyball/flight.ts';
import type { Court } from '../../games/volleyball/court.ts';
import type { LivePlayer } from '../playLive.ts';

const reactionSeconds = 0.5;
/** Along each axis, in units. */
const largestError = 0.8;
const near = 0.25;

/** Runs to where his phone marks the ball's landing, and waits there. Never jumps. */
export function volleyballBeginner(random: Random): LivePlayer<Court> {
  let course = -1;
  let seenAt = 0;
  let error = { x: 0, z: 0 };
  return (court, userId) => {
    const player = court.players.get(userId);
    if (!player) return null;
    // A new course restarts the reaction time and draws an error between -0.8 and 0.8 on each
    // axis.
    if (court.course !== course) {
      course = court.course;
      seenAt = court.time;
      error = { x: largestError * (2 * random() - 1), z: largestError * (2 * random() - 1) };
    }
    if (court.time - seenAt < reactionSeconds) return null;
    const landing = flyOn(court.ball, secondsToHeight(court.ball, volleyballBody.ballRadius) ?? 0).at;
    const isOurs = landing.x < 0 === (player.side === 0);
    const [x, z] = [landing.x + error.x - player.at.x, landing.z + error.z - player.at.z];
    const distance = Math.hypot(x, z);
    if (!isOurs || distance < near) return { moveX: 0, moveZ: 0 };
    // The distance is at least 0.25 here, so this never divides by zero and gives a direction of
    // length 1.
    return { moveX: x / distance, moveZ: z / distance };
  };
}
