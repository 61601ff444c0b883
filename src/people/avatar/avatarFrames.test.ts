/*
 * Lists selections with and without a subscription, including an unknown selection and a stored
 * "premium" whose subscription is gone.
 */
import { expect, test } from 'vitest';
import { resolveAvatarFrameId } from './avatarFrames.ts';

test.each([
  [null, false, 'default'],
  [null, true, 'premium'],
  ['premium', false, 'default'],
  ['default', true, 'default'],
  ['avatar_frame_ice', false, 'avatar_frame_ice'],
  ['unknown', true, 'premium'],
])('selection %s, subscription %s: %s', (selection, hasSubscription, frameId) => {
  expect(resolveAvatarFrameId(selection, hasSubscription)).toBe(frameId);
});
