/*
 * Plays simulated frames on a real character model and checks which clips follow each other and
 * when the gun changes hands. Each test builds its clips with a recording gun, then advances a
 * clock shared by all calls of the play helper. The model is shared too, while every test gets a
 * new mixer, log and start time.
 */
import { AnimationMixer, Vector3 } from 'three';
import { beforeEach, expect, it } from 'vitest';
import { readCharacter } from '#board-kit/rig/readCharacter.ts';
import { SeatedClips, type SeatedTurn } from './seatedClips.ts';

const { scene, animations } = await readCharacter('player');
// The clips are looked up on the character itself, so it has to carry them.
scene.animations = animations;

const waiting: SeatedTurn = {
  isAlive: true,
  isOnTurn: false,
  hasPickedUpGun: false,
  canPickUpGun: true,
  pickupEndsAt: 0,
  peekEndsAt: 0,
  shot: null,
};
const frameMs = 50;

let heard: string[];
let now: number;
let mixer: AnimationMixer;

function sit(lastShot: string | null = null, holdsGun = false) {
  mixer = new AnimationMixer(scene);
  const gun = {
    grab: (withSound: boolean) => heard.push(withSound ? 'takes it' : 'has it'),
    release: (withSound: boolean) => heard.push(withSound ? 'lays it down' : 'lost it'),
  };
  return new SeatedClips(scene, mixer, gun, lastShot, 0, holdsGun);
}

/** Plays frames; returns the names of the clips in their order. */
function play(clips: SeatedClips, turn: Partial<SeatedTurn>, ms: number): (string | undefined)[] {
  const names: (string | undefined)[] = [];
  // The clock is not reset here, so a second call in a test goes on where the first one ended.
  for (const end = now + ms; now < end; now += frameMs) {
    clips.follow({ ...waiting, ...turn }, now);
    mixer.update(frameMs / 1000);
    const progress = clips.motionProgress({ ...waiting, ...turn }, now);
    // The hand's progress decides the moment of the change: the gun is held from one half upwards
    // and given up below it, with sound.
    if (progress !== null) clips.hold(progress >= 0.5, true);
    if (names.at(-1) !== clips.name) names.push(clips.name);
  }
  return names;
}

beforeEach(() => {
  heard = [];
  now = 10_000;
});

const shot = { key: 's:1', direction: 'left' } as const;

it('takes the gun, shoots and lays it down', () => {
  const clips = sit();
  // Counted from the start of the test, so after the 500 ms of waiting 600 ms of the pickup
  // remain.
  const picking = { isOnTurn: true, hasPickedUpGun: true, pickupEndsAt: now + 1100 };
  expect(play(clips, {}, 500)).toEqual(['Idle']);
  expect(play(clips, picking, 1500)).toEqual(['IdleGun']);
  expect(heard).toEqual(['takes it']);
  // He is no longer on turn when the shot begins, so he puts the gun back after it, still in the
  // gun clip.
  expect(play(clips, { shot, canPickUpGun: false }, 4000)).toEqual(['shot', 'IdleGun', 'Idle']);
  expect(heard).toEqual(['takes it', 'lays it down']);
});

it('keeps the gun while it may shoot again', () => {
  const clips = sit();
  // Being on turn with the gun as the shot starts is what lets him keep it, although it can't be
  // picked up.
  const turn = { isOnTurn: true, hasPickedUpGun: true, canPickUpGun: false, shot };
  expect(play(clips, turn, 4000)).toEqual(['shot', 'IdleGun']);
  expect(clips.holdsGun).toBe(true);
});

it('falls once, after its own shot at itself has been seen', () => {
  const clips = sit();
  const turn = { isAlive: false, shot: { key: 's:1', direction: 'self' } as const };
  expect(play(clips, turn, 5000)).toEqual(['shot', 'Die']);
  expect(clips.holdsGun).toBe(false);
});

it('looks at the shell and lays the gun back', () => {
  const clips = sit();
  const peekEndsAt = now + 2850;
  expect(play(clips, { isOnTurn: true, peekEndsAt }, 3500)).toEqual(['IdleGun', 'Idle']);
  expect(heard).toEqual(['takes it', 'lays it down']);
});

it('does not repeat an old shot, and has the gun back at once when the scene was rebuilt', () => {
  const clips = sit('s:1');
  // The shot's key is already known, so its clip is skipped; the pickup ended long ago, so the gun
  // arrives without a sound.
  expect(play(clips, { isOnTurn: true, hasPickedUpGun: true, shot }, 500)).toEqual(['IdleGun']);
  expect(heard).toEqual(['has it']);
});

it('gives the gun away when the scene was rebuilt while it shot', () => {
  const clips = sit('s:1', true);
  expect(play(clips, { canPickUpGun: false, shot }, 500)).toEqual(['Idle']);
  expect(heard).toEqual(['lost it']);
});

it('lies there at once when he was dead before the scene was built', () => {
  const fallen = sit('s:1');
  const headPlace = () => scene.getObjectByName('head')?.getWorldPosition(new Vector3());
  // One frame is enough to put the fall at its end, so the head must not move afterwards.
  play(fallen, { isAlive: false }, frameMs);
  const before = headPlace() ?? new Vector3();
  expect(play(fallen, { isAlive: false }, 3000)).toEqual(['Die']);
  expect(headPlace()?.distanceTo(before)).toBeLessThan(0.001);
});
