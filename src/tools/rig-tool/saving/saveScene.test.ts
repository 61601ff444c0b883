/*
 * Checks that an automatically skinned mesh is saved with a skeleton that holds its own joints
 * first and then the model's remaining bones.
 */
import { type Bone, BufferGeometry, Float32BufferAttribute, Mesh, Skeleton, SkinnedMesh } from 'three';
import { expect, test } from 'vitest';
import { buildSkeleton, takeModel } from '../skinning/rigForTests.ts';
import { viewerState } from '../state.ts';
import { buildSaveScene } from './saveScene.ts';

test('an automatically skinned model is saved with all its bones, also those without weights', () => {
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(9, 3));
  const source = new Mesh(geometry);
  const model = buildSkeleton(['pelvis', '', [0, 1, 0]], ['spine', 'pelvis', [0, 1.1, 0]]);
  takeModel(model.add(source));
  const skin = new SkinnedMesh(geometry);
  const spine = model.getObjectByName('spine') as Bone;
  // The mesh knows only spine, so pelvis can reach the saved skeleton only through the bones in
  // the viewer state.
  skin.bind(new Skeleton([spine]));
  skin.userData.srcMesh = source;
  viewerState.autoSkin = { active: true, originals: [source], generated: [skin] };

  const meshes: SkinnedMesh[] = [];
  buildSaveScene(viewerState).root.traverse((node) => {
    if (node instanceof SkinnedMesh) meshes.push(node);
  });
  // One skinned mesh is expected, as the unskinned source is taken out of the saved copy.
  expect(meshes.map(({ skeleton }) => skeleton.bones.map(({ name }) => name))).toEqual([['spine', 'pelvis']]);
});
