/*
 * Checks that characters wearing other skins move like the base character. The loaded base and one
 * plain clone of it are shared as the reference, while the tests build their own characters from
 * other models. To compare movement, both are posed at the same moment of a clip, measured through
 * world positions and then released by the functions that posing returned. The last cases look at
 * sharing of clips, at bodies without usable animation or rig, and at the choice between arm and
 * trunk.
 */
import { AnimationMixer, Box3, Line3, type Object3D, Quaternion, SkinnedMesh, Vector3 } from 'three';
import { beforeAll, describe, expect, it } from 'vitest';
import { tableArenaSkinIds } from '#rules/characterSkins.ts';
import { chooseBodyRegion, createCapsule } from './autoSkinWeights.ts';
import { normalizeBoneName, retargetBoneChain } from './boneNames.ts';
import { cloneCharacterWithSkin } from './characterSkin.ts';
import { findClip } from './clips.ts';
import { listBones, listSkinnedMeshes } from './cloneModel.ts';
import { readCharacter, stripSkin } from './readCharacter.ts';

let base: Awaited<ReturnType<typeof readCharacter>>;
let standing: Object3D;
beforeAll(async () => {
  base = await readCharacter('player');
  // With the base as its own skin nothing is retargeted or replaced, so this clone plays the clips
  // unaltered.
  standing = cloneCharacterWithSkin(base.scene, base.scene, false, base.animations);
});

/** Poses a character at a fraction of the clip's duration. */
function pose(character: Object3D, clipName: string, moment: number) {
  const clip = findClip(character.animations, clipName);
  if (!clip) throw new Error(`No clip ${clipName}`);
  const mixer = new AnimationMixer(character);
  const action = mixer.clipAction(clip).play();
  action.time = clip.duration * moment;
  // An update by zero applies the time set above without advancing it: a clip of 2 seconds at
  // moment 0.37 is shown at 0.74 seconds.
  mixer.update(0);
  character.updateMatrixWorld(true);
  return () => {
    // Stopping gives the bones back the values they had before playing, so the next mixer starts
    // from the rest pose.
    mixer.stopAllAction();
    mixer.uncacheRoot(character);
  };
}

/**
 * The prefix goes first, so that the bones of a retargeted skin get the same keys as those of the
 * base. If two bones end up with one name, the later one counts.
 */
const placesOf = (character: Object3D) =>
  new Map(
    listBones(character).map((bone) => [
      normalizeBoneName(bone.name.replace('skin_', '')),
      bone.getWorldPosition(new Vector3()),
    ]),
  );

/** Directions of all limbs. */
function limbsOf(character: Object3D) {
  const places = placesOf(character);
  // The directions have unit length, so limbs of different lengths compare equal. The fixed order
  // of the table lets two results be matched by index.
  return Object.entries(retargetBoneChain).map(([bone, child]) => ({
    bone,
    direction: places.get(child)!.clone().sub(places.get(bone)!).normalize(),
  }));
}

describe.each(tableArenaSkinIds)('%s', (id) => {
  it('moves like the player in every clip', async () => {
    const { scene } = await readCharacter(id);
    const character = cloneCharacterWithSkin(base.scene, scene, true, base.animations);
    expect(character.animations.map(({ name }) => name)).toEqual(base.animations.map(({ name }) => name));
    for (const { name } of base.animations) {
      for (const moment of [0, 0.37, 0.99]) {
        const ends = [pose(standing, name, moment), pose(character, name, moment)];
        const wanted = limbsOf(standing);
        for (const [i, { bone, direction }] of limbsOf(character).entries()) {
          // The spine is compared as a whole, as its bones may differ a little.
          const tolerance = bone.startsWith('spine') || bone === 'neck' ? 0.2 : 0.02;
          // Angles are in radians: 0.02 is a little over one degree, 0.2 about eleven.
          expect(direction.angleTo(wanted[i]!.direction), `${name} ${moment} ${bone}`).toBeLessThan(
            tolerance,
          );
        }
        // A limb's direction doesn't show a twist around its own axis, so the hand's full
        // orientation is compared as well.
        const turns = [standing, character].map((one) =>
          one.getObjectByName('hand_right')!.getWorldQuaternion(new Quaternion()),
        );
        expect(turns[0]!.angleTo(turns[1]!), `${name} ${moment} hand`).toBeLessThan(0.05);
        for (const end of ends) end();
      }
    }
  });
});

it('a pair of models is worked out once: later characters share the clips, not the bones', async () => {
  const { scene } = await readCharacter('fireman');
  const [first, second] = [1, 2].map(() => cloneCharacterWithSkin(base.scene, scene, true, base.animations));
  expect(second!.animations).toBe(first!.animations);
  expect(listBones(second!)[0]).not.toBe(listBones(first!)[0]);
  const walk = findClip(first!.animations, 'arenawalk')!;
  // Retargeted clips are sampled 30 times a second with a key at both ends: 1.01 seconds give
  // 30.3, rounded up to 31, plus one, so 32 keys.
  expect(walk.tracks[0]!.times).toHaveLength(Math.ceil(walk.duration * 30) + 1);
});

it('a skin with the same bones is hung on the base when there is nothing to play', async () => {
  const { scene } = await readCharacter('bmodk');
  // Without clips the retargeting is skipped, and the skin's body is bound to the base's skeleton
  // instead.
  const character = cloneCharacterWithSkin(base.scene, scene);
  const body = listSkinnedMeshes(scene)[0]!;
  expect(listSkinnedMeshes(character)).toHaveLength(1);
  expect(listSkinnedMeshes(character)[0]!.geometry === body.geometry).toBe(true);
});

it('an unrigged body gets weights of its own and moves like the rigged one', () => {
  const plain = stripSkin(base.scene);
  expect(listSkinnedMeshes(plain)).toEqual([]);
  const character = cloneCharacterWithSkin(base.scene, plain, true, base.animations);
  const [body] = listSkinnedMeshes(character);
  const [original] = listSkinnedMeshes(standing);
  expect(body).toBeInstanceOf(SkinnedMesh);
  expect(body!.geometry).not.toBe(original!.geometry);
  for (const clip of ['ArenaWalk', 'ThrowBomb']) {
    const ends = [pose(standing, clip, 0.5), pose(character, clip, 0.5)];
    // Samples 400 vertices spread evenly over the body. The same index is read from both meshes,
    // so the comparison relies on stripping having kept the vertex order.
    const distances = Array.from({ length: 400 }, (_, i) => {
      const vertex = Math.floor((i / 400) * body!.geometry.getAttribute('position').count);
      const [own, wanted] = [body!, original!].map((mesh) =>
        mesh.localToWorld(mesh.getVertexPosition(vertex, new Vector3())),
      );
      return own!.distanceTo(wanted!);
    }).sort((a, b) => a - b);
    expect(distances[200], `${clip}: half of the skin`).toBeLessThan(0.03);
    // The distances are sorted, so only the 19 samples after this one may lie farther off.
    expect(distances[380], `${clip}: nearly all`).toBeLessThan(0.12);
    for (const end of ends) end();
  }
  expect(new Box3().setFromObject(character).getSize(new Vector3()).y).toBeGreaterThan(1.4);
});

// Being nearer is not enough for an arm: at 0.05 against 0.15 it wins, but at 0.1 against 0.15 the
// trunk gets the point.
it.each([
  [0.05, 'larm'],
  [0.1, 'spine'],
])('a point %f beside the arm and 0.15 beside the trunk belongs to %s', (distance, region) => {
  const capsules = [
    createCapsule(' L ForeArm', 0, new Line3(new Vector3(distance, 0, 0), new Vector3(distance, 1, 0))),
    createCapsule(' Spine', 1, new Line3(new Vector3(-0.15, 0, 0), new Vector3(-0.15, 1, 0))),
  ];
  expect(chooseBodyRegion(new Vector3(0, 0.5, 0), capsules)).toBe(region);
});
