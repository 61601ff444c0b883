/*
 * Turns an untrusted socket message into a `PlayerInput`, or null when a field it reads is wrong.
 * `readInput` checks the plain fields itself and hands the optional pose and action to their own
 * readers. Results are built field by field, so unknown extras from the client are not passed on.
 */
import type { MatchReference } from '#rules/records/match.ts';
import type { ArenaPlayerPose, GameInputMessage, RunnerAction } from '#rules/records/realtime.ts';
import type { PlayerInput } from './game.ts';

/** An object of which nothing is known yet but the names that its fields may have. */
type Unread<T> = { [Field in keyof T]?: unknown };

const isObject = <T>(value: unknown): value is Unread<T> => typeof value === 'object' && value !== null;
/**
 * Unlike the global `isFinite`, this converts nothing: '1' fails, as do NaN and the infinities.
 */
const isNumber = (value: unknown): value is number => Number.isFinite(value);
const isNumberOrMissing = (value: unknown): value is number | undefined =>
  value === undefined || Number.isFinite(value);

function readPose(value: unknown): ArenaPlayerPose | null {
  if (!isObject<ArenaPlayerPose>(value)) return null;
  const { id, motion, speed, vx, vy, vz, x, y, yaw, z } = value;
  // Any string passes here; `inputEvents` compares it with the sender's id.
  if (typeof id !== 'string') return null;
  if (motion !== 'idle' && motion !== 'walk' && motion !== 'fall') return null;
  if (!isNumber(x) || !isNumber(y) || !isNumber(z) || !isNumber(yaw) || !isNumberOrMissing(speed))
    return null;
  if (!isNumberOrMissing(vx) || !isNumberOrMissing(vy) || !isNumberOrMissing(vz)) return null;
  return { id, x, y, z, vx, vy, vz, yaw, speed, motion };
}

const actions: Record<RunnerAction['action'], true> = {
  left: true,
  right: true,
  jump: true,
  slide: true,
  prone: true,
};
/**
 * `hasOwn` instead of `in`, which would also accept inherited names such as 'toString'.
 */
const isAction = (value: unknown): value is RunnerAction['action'] =>
  typeof value === 'string' && Object.hasOwn(actions, value);

function readAction(value: unknown): RunnerAction | null {
  if (!isObject<RunnerAction>(value)) return null;
  const { action, at } = value;
  return isAction(action) && isNumber(at) ? { action, at } : null;
}

/**
 * Checks an input message; null when any field is wrong. Written by hand, because the server reads thousands of inputs a
 * second.
 */
export function readInput(value: unknown): (MatchReference & { input: PlayerInput }) | null {
  if (!isObject<GameInputMessage>(value)) return null;
  const { arena3DPose, fire, matchId, moveX, moveY, roomId, runnerAction, seenAt, seq } = value;
  if (typeof roomId !== 'string' || typeof matchId !== 'string' || typeof fire !== 'boolean') return null;
  if (!isNumber(seq) || !Number.isSafeInteger(seq) || seq <= 0 || !isNumber(moveX) || !isNumber(moveY)) {
    return null;
  }
  if (!isNumberOrMissing(seenAt)) return null;
  // Undefined means that the field was not sent, null that it was sent but is wrong; only the
  // latter refuses the message.
  const pose = arena3DPose === undefined ? undefined : readPose(arena3DPose);
  const action = runnerAction === undefined ? undefined : readAction(runnerAction);
  if (pose === null || action === null) return null;
  // At least 1, so a half-pushed stick keeps its value: (0.3, 0.4) stays, while (3, -4) is divided
  // by 5.
  const length = Math.max(1, Math.hypot(moveX, moveY));
  return {
    roomId,
    matchId,
    input: { seq, moveX: moveX / length, moveZ: moveY / length, jumps: fire, pose, seenAt, action },
  };
}
