/*
 * Tests the export rig on a small built skeleton and on a real character. Before each test a
 * three-bone model with a mirrored glove is scaled, moved and made the current model, because the
 * rig builder reads the shared viewer state instead of taking arguments. The tests cover bone
 * names and places, the glove's binding and winding, the last frame of a baked clip, and whether
 * baked clips put the new bones where the original ones go.
 */
import {
  AnimationClip,
  AnimationMixer,
  BoxGeometry,
  LoopOnce,
  Mesh,
  type Object3D,
  Quaternion,
  QuaternionKeyframeTrack,
  type SkinnedMesh,
  Vector3,
} from 'three';
import { beforeEach, expect, test } from 'vitest';
import { readCharacter } from '#board-kit/rig/readCharacter.ts';
import { normalizeRigBoneName } from '../skeleton/boneNames.ts';
import { findBoneByRole } from '../skeleton/bones.ts';
import { buildSkeleton, takeModel } from '../skinning/rigForTests.ts';
import { viewerState } from '../state.ts';
import { bakeOwnClips } from './bakeClips.ts';
import { buildExportRig } from './exportRig.ts';

beforeEach(() => {
  const model = buildSkeleton(
    ['Root', '', [0, 0, 0]],
    ['Pelvis', 'Root', [0, 1, 0]],
    ['R_Hand', 'Pelvis', [1, 1, 0]],
  );
  // A mirrored part that hangs under a bone, in a model that the page has scaled and moved.
  const glove = new Mesh(new BoxGeometry(0.1, 0.1, 0.1));
  glove.name = 'glove';
  // A negative scale on one axis mirrors the triangles, so the export has to flip their winding to
  // keep the fronts outside.
  glove.scale.x = -2;
  model.getObjectByName('R_Hand')!.add(glove);
  model.scale.setScalar(3);
  model.position.set(0, 5, 0);
  takeModel(model);
});

/** Whether the first triangle's front is where its normal points. */
function facesOutside({ geometry }: SkinnedMesh): boolean {
  const { position, normal } = geometry.attributes;
  // The cross product of two edges points to the side that the winding makes the front; a positive
  // dot product with the stored normal means that both agree.
  const [a, b, c] = [0, 1, 2].map((corner) =>
    new Vector3().fromBufferAttribute(position!, geometry.index!.getX(corner)),
  );
  const front = b!.sub(a!).cross(c!.sub(a!));
  return front.dot(new Vector3().fromBufferAttribute(normal!, geometry.index!.getX(0))) > 0;
}

test('the exported rig has only bones of the body, and each part moves with its bone', () => {
  const { bones, meshes } = buildExportRig();
  // Root is left out, and the underscore of R_Hand becomes a blank.
  expect(bones.map(({ name }) => name)).toEqual(['Pelvis', 'R Hand']);
  // The place is in the model's own space: its scale of 3 and its lift of 5 must not show.
  expect(bones[1]!.getWorldPosition(new Vector3()).toArray()).toEqual(
    [1, 1, 0].map((x) => expect.closeTo(x)),
  );

  const glove = meshes[0]!;
  expect(glove.skeleton.bones[glove.geometry.getAttribute('skinIndex').getX(0)]!.name).toBe('R Hand');
  // The box is 0.1 wide and doubled by the scale of -2, so x runs from 0.9 to 1.1 around the hand
  // at 1, while y keeps 0.1 around 1.
  glove.geometry.computeBoundingBox();
  const { min, max } = glove.geometry.boundingBox!;
  expect([min.x, max.x, min.y, max.y]).toEqual([0.9, 1.1, 0.95, 1.05].map((side) => expect.closeTo(side)));
  expect(facesOutside(glove)).toBe(true);
});

test("the file's own clips keep their last pose", () => {
  const turned = new Quaternion().setFromAxisAngle(new Vector3(0, 0, 1), 1).toArray();
  const track = new QuaternionKeyframeTrack('R_Hand.quaternion', [0, 0.5], [0, 0, 0, 1, ...turned]);
  viewerState.gltfAnimations = [new AnimationClip('grip', 0.5, [track])];
  const [clip] = bakeOwnClips(buildExportRig().sample);
  // Track 1 turns the second exported bone, R Hand; its last four numbers are the quaternion of
  // the last frame.
  const last = clip!.tracks[1]!.values.slice(-4);
  expect([...last]).toEqual(turned.map((value) => expect.closeTo(value)));
});

/** Shows a moment of a clip; returns what ends it. */
function showClip(root: Object3D, clip: AnimationClip, time: number): () => void {
  const mixer = new AnimationMixer(root);
  const action = mixer.clipAction(clip).setLoop(LoopOnce, 1).play();
  // Without clamping, the action would end at the clip's last moment and no longer hold its pose.
  action.clampWhenFinished = true;
  mixer.setTime(time);
  root.updateMatrixWorld(true);
  return () => mixer.stopAllAction();
}

test("each of a character's own clips moves the exported bones as it moves the character's", async () => {
  const { scene, animations } = await readCharacter('player');
  scene.scale.setScalar(1.3);
  scene.rotation.y = 1;
  takeModel(scene);
  viewerState.gltfAnimations = animations;
  const { exportScene, bones, sample } = buildExportRig();
  const pairs = bones.map((bone) => [bone, findBoneByRole(normalizeRigBoneName(bone.name))!] as const);
  const clips = bakeOwnClips(sample);
  expect(clips.map(({ name }) => name)).toEqual(animations.map(({ name }) => name));

  const wrong: string[] = [];
  for (const [index, clip] of clips.entries()) {
    const { times } = clip.tracks[0]!;
    for (const share of [0, 0.3, 0.7, 1]) {
      const time = times[Math.round(share * (times.length - 1))]!;
      const ends = [showClip(exportScene, clip, time), showClip(scene, animations[index]!, time)];
      for (const [bone, source] of pairs) {
        // Takes the character's scale of 1.3 and its turn out again, as the exported rig has
        // neither.
        const place = scene.worldToLocal(source.getWorldPosition(new Vector3()));
        const distance = place.distanceTo(bone.getWorldPosition(new Vector3()));
        // The negated comparison also reports a distance that is NaN.
        if (!(distance < 0.001)) wrong.push(`${clip.name}, ${bone.name}: ${distance}`);
      }
      for (const end of ends) end();
    }
  }
  expect(wrong).toEqual([]);
});
