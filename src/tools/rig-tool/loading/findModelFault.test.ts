/*
 * Checks the answers of findModelFault on a small skinned square with a one-bone skeleton. The
 * helper spoils one property of the last corner at a time, and the test looks for null or for the
 * matching message.
 */
import {
  type Bone,
  Float32BufferAttribute,
  PlaneGeometry,
  Skeleton,
  SkinnedMesh,
  Uint16BufferAttribute,
} from 'three';
import { expect, test } from 'vitest';
import { buildSkeleton } from '../skinning/rigForTests.ts';
import { findModelFault } from './findModelFault.ts';

/** A square that hangs on the only bone; its last corner has another bone and place. */
function faultOf({ bone = 0, weight = 1, x = 1 }) {
  const root = buildSkeleton(['pelvis', '', [0, 1, 0]]);
  const geometry = new PlaneGeometry();
  geometry.getAttribute('position').setX(3, x);
  const corners = [0, 1, 2];
  // Each vertex has four slots. The last corner keeps bone 0 in its first slot and puts the tested
  // bone and weight in the second.
  const bones = [...corners.flatMap(() => [0, 0, 0, 0]), 0, bone, 0, 0];
  const weights = [...corners.flatMap(() => [1, 0, 0, 0]), 1 - weight, weight, 0, 0];
  geometry.setAttribute('skinIndex', new Uint16BufferAttribute(bones, 4));
  geometry.setAttribute('skinWeight', new Float32BufferAttribute(weights, 4));
  const shirt = new SkinnedMesh(geometry);
  shirt.name = 'shirt';
  root.add(shirt);
  shirt.bind(new Skeleton([root.getObjectByName('pelvis') as Bone]));
  return findModelFault(root);
}

test('a model whose vertices have no place is refused', () => {
  expect(faultOf({})).toBeNull();
  // Bone 7 does not exist, but a slot of weight 0 binds nothing.
  expect(faultOf({ bone: 7, weight: 0 })).toBeNull();
  expect(faultOf({ bone: 7 })).toContain('مش «shirt» به استخوان‌هایی وصل است');
  expect(faultOf({ x: Number.NaN })).toContain('رأس‌های مش «shirt»');
  // NaN differs from 0, so the slot counts as bound, but bone 0 exists; the fault shows up in the
  // posed positions instead.
  expect(faultOf({ weight: Number.NaN })).toContain('رأس‌های مش «shirt»');
});
