import { z } from 'zod';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import { type ChannelFamily, listen } from '../channel/connection.ts';
import { userOrRefuse } from '../players/account.ts';
import { refuseDuringTimeout } from '../players/restrictions.ts';
import { greet, takeInput } from './live.ts';

const poseShape = z.object({
  id: z.string(),
  x: z.number(),
  y: z.number(),
  z: z.number(),
  vx: z.number().optional(),
  vy: z.number().optional(),
  vz: z.number().optional(),
  yaw: z.number(),
  speed: z.number().optional(),
  motion: z.enum(['idle', 'walk', 'fall']),
});

/** Numbers are finite: the schema takes no others. */
const inputShape = z.object({
  roomId: z.string(),
  matchId: z.string(),
  seq: z.int().positive(),
  moveX: z.number(),
  moveY: z.number(),
  /** No game aims. */
  aimX: z.unknown(),
  aimY: z.unknown(),
  fire: z.boolean(),
  arena3DPose: poseShape.optional(),
  runnerAction: z
    .object({ action: z.enum(['left', 'right', 'jump', 'slide', 'prone']), at: z.number() })
    .optional(),
});

/** Nobody waits for an answer to an input, not even to a wrong one. */
const stayQuiet = () => {};

export const inputEvents: ChannelFamily = (context, connection) => {
  const { userId } = connection;
  // It comes from the phone's clock, so it says nothing about inputs of another connection.
  let lastSeq = 0;
  greet(context, userId);

  listen(
    connection,
    socketEvents.gameInput,
    inputShape,
    ({ arena3DPose: pose, fire, matchId, moveX, moveY, roomId, runnerAction: action, seq }) => {
      if (seq <= lastSeq || (pose && pose.id !== userId)) return;
      refuseDuringTimeout(userOrRefuse(context.store, userId), context.now());
      lastSeq = seq;
      const length = Math.max(1, Math.hypot(moveX, moveY));
      const input = { seq, moveX: moveX / length, moveZ: moveY / length, jumps: fire, pose, action };
      takeInput(context, userId, { roomId, matchId }, input);
    },
    stayQuiet,
  );
};
