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

/** `z.number()` accepts finite numbers only. */
const inputShape = z.object({
  roomId: z.string(),
  matchId: z.string(),
  seq: z.int().positive(),
  moveX: z.number(),
  moveY: z.number(),
  /** Sent by the client, but no game uses it. */
  aimX: z.unknown(),
  aimY: z.unknown(),
  fire: z.boolean(),
  arena3DPose: poseShape.optional(),
  runnerAction: z
    .object({ action: z.enum(['left', 'right', 'jump', 'slide', 'prone']), at: z.number() })
    .optional(),
});

/** Invalid inputs are dropped without an error: nobody waits for an answer. */
const stayQuiet = () => {};

export const inputEvents: ChannelFamily = (context, connection) => {
  const { userId } = connection;
  // Sequence numbers come from the client's clock, so they are compared within one socket only.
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
