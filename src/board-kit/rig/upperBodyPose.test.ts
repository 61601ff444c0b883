/*
 * Tests the seated pose on real character models, and the gun grip, arm solver and reach curve on
 * bare nodes or numbers. For the models, a fresh character plays its idle clip, each shown frame
 * lays the pose over it, and the results are measured in world space. The expected numbers
 * therefore depend on the model files as well as the code.
 */
import { AnimationMixer, Group, type Object3D, Quaternion, Vector3 } from 'three';
import { beforeEach, describe, expect, it } from 'vitest';
import { cloneCharacterWithSkin } from './characterSkin.ts';
import { findClip } from './clips.ts';
import { attachGunGrip, createTableGunGrip, gunGripConfig, placeGunInHand } from './gunGrip.ts';
import { measureHandRestHeight } from './handRest.ts';
import { readCharacter } from './readCharacter.ts';
import { solveTwoBone } from './twoBoneIk.ts';
import { createUpperBodyPose, gunReachCurve, type UpperBodyPoseInput } from './upperBodyPose.ts';

const base = await readCharacter('player');
const surfaceY = 0.79;
/**
 * Both hands rest fully and nothing else is active; each test overrides only the fields it is
 * about.
 */
const resting: UpperBodyPoseInput = {
  surfaceY,
  yaw: 0,
  headWeight: 0,
  leftWeight: 1,
  rightWeight: 1,
  raisedHandsWeight: 0,
  reach: 0,
  lift: 0,
  inspectGun: 0,
};

const placeOf = (node: Object3D) => node.getWorldPosition(new Vector3());

/** A seated character; the table's centre is the origin. */
async function seat(skin: string) {
  // Each skin is combined with the player model's scene and animations, which are loaded once for
  // all tests.
  const { scene } = skin === 'player' ? base : await readCharacter(skin);
  const character = cloneCharacterWithSkin(base.scene, scene, skin !== 'player', base.animations);
  character.position.z -= 0.6;
  const [hand, chest, head] = ['hand_right', 'chest', 'head'].map((name) => character.getObjectByName(name)!);
  const grip = attachGunGrip(hand!);
  const pose = createUpperBodyPose(character, head, chest, grip);
  const mixer = new AnimationMixer(character);
  mixer.clipAction(findClip(character.animations, 'Idle')!).play();
  // The order matters: the lean is multiplied onto the bones' current rotation, and the mixer may
  // skip writing a value that has not changed. Without restoring first, the lean could add up from
  // frame to frame.
  const show = (input: Partial<UpperBodyPoseInput>, seconds = 1 / 60) => {
    pose.restoreAnimation();
    mixer.update(seconds);
    pose.apply({ ...resting, ...input });
    character.updateMatrixWorld(true);
  };
  return { character, hand: hand!, grip, show };
}

describe.each(['player', 'hmost', 'fireman', 'bmodk'])('%s at the table', (skin) => {
  let person: Awaited<ReturnType<typeof seat>>;
  beforeEach(async () => {
    person = await seat(skin);
  });

  it('rests both hands on it', () => {
    const { character, show } = person;
    show({});
    show({});
    for (const name of [/l_hand$/i, /(r_hand|hand_right)$/i]) {
      const hands: Object3D[] = [];
      // The bone check keeps out plain nodes whose names also match, such as markers attached to a
      // hand.
      character.traverse((node) => {
        if ('isBone' in node && name.test(node.name)) hands.push(node);
      });
      // Two digits allow a deviation of 0.005 around 0.793; the single digit used for x and z
      // below allows 0.05.
      expect(measureHandRestHeight(character, hands[0]!, new Vector3())).toBeCloseTo(surfaceY + 0.003, 2);
      const place = placeOf(hands[0]!);
      expect(place.z).toBeCloseTo(-0.9, 1);
      expect(place.x).toBeCloseTo(name.test('l_hand') ? 0.23 : -0.23, 1);
    }
  });

  it('takes the gun exactly where it lies', () => {
    const { grip, show } = person;
    const tableGrip = createTableGunGrip(1);
    const gunPlace = new Group().add(tableGrip);
    gunPlace.position.set(0, surfaceY + 0.06, -0.25);
    gunPlace.rotation.y = -1.37;
    gunPlace.updateMatrixWorld(true);
    // The right hand's resting weight is 0, so that it does not compete with the full reach for
    // the gun.
    show({ tableGrip, reach: 1, rightWeight: 0, body: person.character.parent });
    const gap = placeOf(grip).distanceTo(placeOf(tableGrip));
    expect(gap).toBeLessThan(0.01);
    const turn = grip
      .getWorldQuaternion(new Quaternion())
      .angleTo(tableGrip.getWorldQuaternion(new Quaternion()));
    // In radians, a little over half a degree: the hand has to match the grip's rotation as well
    // as its place.
    expect(turn).toBeLessThan(0.01);
  });

  it('is as the clip says again when the pose ends', () => {
    const { hand, show } = person;
    const nothing = { leftWeight: 0, rightWeight: 0 };
    // A time step of 0 holds the clip at one instant, so any movement of the hand comes from the
    // pose alone.
    show(nothing, 0);
    const before = placeOf(hand);
    for (let frame = 0; frame < 20; frame += 1) show({ raisedHandsWeight: 1, headWeight: 1, reach: 0.5 }, 0);
    // Proves that the pose really moved the hand; otherwise the return to the start would show
    // nothing.
    expect(placeOf(hand).distanceTo(before)).toBeGreaterThan(0.1);
    show(nothing, 0);
    expect(placeOf(hand).distanceTo(before)).toBeLessThan(1e-6);
  });
});

it('a held gun has its grip in the hand, wherever its parent stands', () => {
  // The grip has no parent, so its position is already a world position.
  const grip = new Group();
  grip.position.set(1, 2, 3);
  grip.rotation.set(0.3, 0.5, 0.7);
  const parent = new Group();
  parent.position.set(-2, 0, 1);
  parent.rotation.y = 1;
  const gun = new Group();
  placeGunInHand(gun, grip, parent, 0.5);
  expect(gun.localToWorld(new Vector3(...gunGripConfig.grip)).distanceTo(grip.position)).toBeLessThan(1e-6);
});

// Both bones have length 1. A target at 5 is cut to 99.5 % of the full length, 1.99; 1.2 is
// reached as it is; a target almost at the shoulder is pushed out to the minimum of 0.001.
it.each([
  [5, 0.995 * 2],
  [1.2, 1.2],
  [1e-6, 0.001],
])('an arm of length 2 reaches for %f and gets to %f', (distance, reached) => {
  const [upper, forearm, hand] = [new Group(), new Group(), new Group()];
  upper.add(forearm);
  forearm.add(hand);
  forearm.position.y = 1;
  hand.position.y = 1;
  solveTwoBone({ upper, forearm, hand }, new Vector3(distance, 0, 0), new Vector3(0, 0, 1), 1);
  expect(placeOf(hand).length()).toBeCloseTo(reached, 4);
  expect(placeOf(forearm).z).toBeGreaterThanOrEqual(0);
});

// At 0.75 the hand is on its way back: reach is 1 - smoothstep(0.75, 0.56, 1) = 0.602, and the
// lift is 0.22 · sin²(80°) = 0.213, near its peak.
it.each([
  [0, 0, 0, 1],
  [0.5, 1, 0, 0.417],
  [0.75, 0.602, 0.213, 0],
  [1, 0, 0, 0],
])('taking the gun, progress %f: reach %f, lift %f, empty hand %f', (progress, reach, lift, emptyHand) => {
  const curve = gunReachCurve(progress);
  expect(curve.reach).toBeCloseTo(reach, 3);
  expect(curve.lift).toBeCloseTo(lift, 3);
  expect(curve.emptyHandWeight).toBeCloseTo(emptyHand, 3);
});
