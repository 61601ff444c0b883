import {
  AnimationClip,
  BoxGeometry,
  Mesh,
  Quaternion,
  QuaternionKeyframeTrack,
  type SkinnedMesh,
  Vector3,
} from 'three';
import { beforeEach, expect, test } from 'vitest';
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
  glove.scale.x = -2;
  model.getObjectByName('R_Hand')!.add(glove);
  model.scale.setScalar(3);
  model.position.set(0, 5, 0);
  takeModel(model);
});

/** Whether the first triangle's front is where its normal points. */
function facesOutside({ geometry }: SkinnedMesh): boolean {
  const { position, normal } = geometry.attributes;
  const [a, b, c] = [0, 1, 2].map((corner) =>
    new Vector3().fromBufferAttribute(position!, geometry.index!.getX(corner)),
  );
  const front = b!.sub(a!).cross(c!.sub(a!));
  return front.dot(new Vector3().fromBufferAttribute(normal!, geometry.index!.getX(0))) > 0;
}

test('the exported rig has only bones of the body, and each part moves with its bone', () => {
  const { bones, meshes } = buildExportRig();
  expect(bones.map(({ name }) => name)).toEqual(['Pelvis', 'R Hand']);
  expect(bones[1]!.getWorldPosition(new Vector3()).toArray()).toEqual(
    [1, 1, 0].map((x) => expect.closeTo(x)),
  );

  const glove = meshes[0]!;
  expect(glove.skeleton.bones[glove.geometry.getAttribute('skinIndex').getX(0)]!.name).toBe('R Hand');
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
  const last = clip!.tracks[1]!.values.slice(-4);
  expect([...last]).toEqual(turned.map((value) => expect.closeTo(value)));
});
