/*
 * Checks that the gun's grip point stays close to both palm and fingers of the right hand, for the
 * player and the table's skins. Each character is posed at several moments of the gun clips; then
 * the gun is placed, and the nearest hand vertices are measured in world space. That order
 * matters, as placing and measuring both read the current pose.
 */
import { AnimationMixer, Group, type SkinnedMesh, Vector3 } from 'three';
import { expect, it } from 'vitest';
import { tableArenaSkinIds } from '#rules/characterSkins.ts';
import { cloneCharacterWithSkin } from './characterSkin.ts';
import { findClip } from './clips.ts';
import { listSkinnedMeshes } from './cloneModel.ts';
import { attachGunGrip, gunGripConfig, placeGunInHand } from './gunGrip.ts';
import { readCharacter } from './readCharacter.ts';

const base = await readCharacter('player');
const gunClips = ['IdleGun', 'Shoot', 'ShootLeft', 'ShootRight', 'ShootSelf'];
/**
 * A name without a clip is dropped here and only shows up in the length check of the test.
 */
const clips = gunClips.flatMap((name) => findClip(base.animations, name) ?? []);

/** The vertices that mainly follow a bone. */
function verticesOf({ skeleton, geometry }: SkinnedMesh, boneName: RegExp): number[] {
  const indices = geometry.getAttribute('skinIndex');
  const weights = geometry.getAttribute('skinWeight');
  // Without a matching bone this is -1 and no vertex is found; the smallest distance is then
  // infinite and the test fails.
  const bone = skeleton.bones.findIndex(({ name }) => boneName.test(name));
  return Array.from({ length: indices.count }, (_, vertex) => vertex).filter((vertex) =>
    [0, 1, 2, 3].some(
      (place) => indices.getComponent(vertex, place) === bone && weights.getComponent(vertex, place) > 0.6,
    ),
  );
}

/** A boxing glove is thicker: the gun's butt is deep inside it. */
const reachOf = (skin: string) => (skin === 'vbmybox' ? 0.05 : 0.02);

it.each(['player', ...tableArenaSkinIds])('%s has the gun between palm and fingers', async (skin) => {
  const { scene } = skin === 'player' ? base : await readCharacter(skin);
  const character = cloneCharacterWithSkin(base.scene, scene, skin !== 'player', clips);
  const grip = attachGunGrip(character.getObjectByName('hand_right')!);
  const mesh = listSkinnedMeshes(character)[0]!;
  const palm = verticesOf(mesh, /(r_hand|hand_right)$/i);
  const fingers = verticesOf(mesh, /r_finger$/i);
  const mixer = new AnimationMixer(character);
  // The parent group stays at the origin without rotation or scale, so the gun's own matrix is
  // also its place in the world.
  const [world, gun] = [new Group(), new Group()];
  const [butt, point] = [new Vector3(), new Vector3()];
  const distanceTo = (vertices: number[]) =>
    Math.min(
      ...vertices.map((vertex) => mesh.localToWorld(mesh.getVertexPosition(vertex, point)).distanceTo(butt)),
    );

  const reach = reachOf(skin);
  expect(clips).toHaveLength(gunClips.length);
  for (const clip of character.animations) {
    const action = mixer.clipAction(clip).play();
    for (const moment of [0, 0.25, 0.5, 0.75, 0.99]) {
      action.time = clip.duration * moment;
      mixer.update(0);
      character.updateMatrixWorld(true);
      placeGunInHand(gun, grip, world, 1);
      gun.updateMatrixWorld();
      // The gun is shifted so that this point of its model lands on the grip node in the hand.
      gun.localToWorld(butt.set(...gunGripConfig.grip));
      expect(distanceTo(palm), `${clip.name} ${moment} palm`).toBeLessThan(reach);
      expect(distanceTo(fingers), `${clip.name} ${moment} fingers`).toBeLessThan(reach);
    }
    // An action left running would be blended into the next clip.
    action.stop();
  }
});
