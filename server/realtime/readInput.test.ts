/*
 * Checks the reader of input messages from both sides: one full message that must come out
 * converted, and a table of broken ones that must give null.
 */
import { expect, test } from 'vitest';
import { readInput } from './readInput.ts';

const resting = { roomId: 'r', matchId: 'm', seq: 7, moveX: 0, moveY: 0, aimX: 0, aimY: 0, fire: false };
const pose = { id: 'sara', x: 1, y: 0, z: -2, yaw: 0.5, motion: 'walk' };

test('a complete input is read, and a stick never moves faster than its full length', () => {
  const action = { action: 'slide', at: 1_700_000_000_000 };
  const message = { ...resting, moveX: 3, moveY: -4, fire: true, arena3DPose: pose, runnerAction: action };
  // The stick (3, -4) has length 5, hence 0.6 and -0.8, and its y becomes z on the ground.
  // `toEqual` ignores fields that are undefined, such as `seenAt`.
  expect(readInput(message)).toEqual({
    roomId: 'r',
    matchId: 'm',
    input: { seq: 7, moveX: 0.6, moveZ: -0.8, jumps: true, pose, action },
  });
});

// From the third row on, each message differs from a valid one in a single part, so nothing else
// can cause the refusal.
test.each<[string, unknown]>([
  ['nothing', null],
  ['a text', 'left'],
  ['no room', { ...resting, roomId: undefined }],
  ['a fraction as number', { ...resting, seq: 1.5 }],
  ['a stick as text', { ...resting, moveY: '1' }],
  ['no end of speed', { ...resting, moveX: Number.POSITIVE_INFINITY }],
  ['a pose of null', { ...resting, arena3DPose: null }],
  ['a pose without height', { ...resting, arena3DPose: { ...pose, y: undefined } }],
  ['a pose with a broken speed', { ...resting, arena3DPose: { ...pose, vx: Number.NaN } }],
  ['an unknown motion', { ...resting, arena3DPose: { ...pose, motion: 'fly' } }],
  ['an action that every object has', { ...resting, runnerAction: { action: 'toString', at: 1 } }],
  ['an action without a time', { ...resting, runnerAction: { action: 'jump' } }],
])('refused: %s', (_name, message) => {
  expect(readInput(message)).toBeNull();
});
