/*
 * Tests the limb correction and the head blend on real characters. Most tests first bind all
 * vertices to one wrong bone, run the correction and then measure the largest weight a bone has
 * left in a region of the body. `takeCharacter` replaces the model in the shared `viewerState`, so
 * bones and places must be looked up after it.
 */
import { type Bone, SkinnedMesh, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { readCharacter } from '#board-kit/rig/readCharacter.ts';
import { findBoneByRole, restPlaceOf } from '../skeleton/bones.ts';
import { viewerState } from '../state.ts';
import { headFrame } from './headFrame.ts';
import { blendHeadWeights } from './headWeights.ts';
import { readInfluences } from './influences.ts';
import { releaseAllLimbWeights } from './limbWeights.ts';
import { posedVertices } from './posedVertices.ts';
import { takeModel } from './rigForTests.ts';
import { editableSkinSlots } from './skinSlots.ts';

async function takeCharacter(name: string) {
  takeModel((await readCharacter(name)).scene);
  return viewerState.meshes.filter((mesh) => mesh instanceof SkinnedMesh);
}

/** Largest weight of a bone on the vertices of a part of the body. */
function mostWeight(mesh: SkinnedMesh, role: string, isPart: (place: Vector3) => boolean): number {
  // A role that is not in this skeleton gives -1, which matches no influence, so the result is
  // then 0.
  const bone = mesh.skeleton.bones.indexOf(findBoneByRole(role) as Bone);
  const { indices, weights } = editableSkinSlots(mesh.geometry);
  const places = posedVertices(mesh);
  let most = 0;
  for (let vertex = 0; vertex < places.length / 3; vertex += 1) {
    if (!isPart(new Vector3().fromArray(places, vertex * 3))) continue;
    // Slots of the same bone are added up here, so four slots of 0.25 count as a weight of 1.
    const own = readInfluences(indices, weights, vertex * 4).find((influence) => influence.bone === bone);
    most = Math.max(most, own?.weight ?? 0);
  }
  return most;
}

test('the limb fix takes the belly off the thighs', async () => {
  const skins = await takeCharacter('pahlavan');
  const thigh = restPlaceOf(findBoneByRole('l thigh')!);
  // The thigh's weight fades out over 0.035 of the model height behind the joint, which is 0.063
  // for a height of 1.8, so this margin lies just beyond the fade.
  const isBelly = ({ y }: Vector3) => y > thigh.y + 0.07;
  // Binds the whole body to the thigh, as a bad skin does.
  for (const { geometry, skeleton } of skins) {
    const { indices, weights } = editableSkinSlots(geometry);
    indices.fill(skeleton.bones.indexOf(findBoneByRole('l thigh') as Bone));
    weights.fill(0.25);
  }
  // Makes sure the bad skin is really in place, or the check after the fix would prove nothing.
  expect(mostWeight(skins[0]!, 'l thigh', isBelly)).toBeCloseTo(1);
  expect(releaseAllLimbWeights(skins)).toBeGreaterThan(1000);
  expect(mostWeight(skins[0]!, 'l thigh', isBelly)).toBeLessThan(0.01);
  // The weight must arrive at the spine and not just vanish from the thigh.
  expect(mostWeight(skins[0]!, 'spine', isBelly)).toBeCloseTo(1);
  // In front of the joint there is no excess, so these vertices are never rewritten and the sum
  // stays exactly 1.
  expect(mostWeight(skins[0]!, 'l thigh', ({ y }) => y < thigh.y - 0.1)).toBe(1);
});

test('parts of a body that share their vertices are changed once', async () => {
  const skins = await takeCharacter('hmycm');
  expect(skins).toHaveLength(2);
  const [first, second] = skins.map(({ geometry }) => editableSkinSlots(geometry));
  // Compares identity, not content: both geometries must use the same array for this test to mean
  // anything.
  expect(first!.weights).toBe(second!.weights);
  const changed = releaseAllLimbWeights([skins[0]!]);
  // The first run has already moved the weights, so the character is loaded anew for a fair second
  // count.
  takeModel((await readCharacter('hmycm')).scene);
  // Both parts are passed this time; handling the shared data twice could raise the count.
  expect(releaseAllLimbWeights(viewerState.meshes as SkinnedMesh[])).toBe(changed);
});

test('the head blend gives the skull to the head bone', async () => {
  const [skin] = await takeCharacter('player');
  const frame = headFrame()!;
  // A ball of radius 0.1 whose lowest point is the head's joint.
  const isSkull = (place: Vector3) =>
    place.distanceTo(frame.pos.clone().addScaledVector(frame.up, 0.1)) < 0.1;
  const { indices, weights } = editableSkinSlots(skin!.geometry);
  indices.fill(skin!.skeleton.bones.indexOf(findBoneByRole('spine') as Bone));
  weights.fill(0.25);
  expect(blendHeadWeights(skin!, frame)).toBeGreaterThan(100);
  // A share of 1 multiplies the spine's weight by 0, so both values are exact.
  expect(mostWeight(skin!, 'head', isSkull)).toBe(1);
  expect(mostWeight(skin!, 'spine', isSkull)).toBe(0);
  // The head's share ends 0.05 of the model height below the joint, measured along the head's up
  // direction: 0.09 for a height of 1.8.
  expect(mostWeight(skin!, 'head', ({ y }) => y < frame.pos.y - 0.1)).toBe(0);
});
