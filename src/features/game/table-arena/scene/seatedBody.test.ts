/*
 * Checks on real character models that the smile function overrides the face which the idle clip
 * has just posed. Each skin is put on the base character, whose clips drive it, and the mouth's
 * rotation is compared at two moments of the clip.
 */
import { AnimationMixer, type Object3D } from 'three';
import { expect, it } from 'vitest';
import { cloneCharacterWithSkin } from '#board-kit/rig/characterSkin.ts';
import { findClip } from '#board-kit/rig/clips.ts';
import { readCharacter } from '#board-kit/rig/readCharacter.ts';
import { createSmile } from './seatedBody.ts';

const base = await readCharacter('player');

it.each(['player', 'fireman', 'pahlavan'])(
  '%s smiles where the idle clip pulls a long face',
  async (name) => {
    const skin = name === 'player' ? base : await readCharacter(name);
    const character = cloneCharacterWithSkin(base.scene, skin.scene, skin !== base, base.animations);
    // Must come before the mixer first moves the bones, because the rotations it finds now are the
    // ones it restores later.
    const smile = createSmile(character);
    let mouth: Object3D | undefined;
    character.traverse((bone) => {
      if (/mouth/.test(bone.name)) mouth = bone;
    });
    const idle = findClip(character.animations, 'Idle');
    if (!mouth || !idle) throw new Error('The model lacks a mouth or the clip');
    const mixer = new AnimationMixer(character);
    mixer.clipAction(idle).play();

    mixer.setTime(1.6);
    const happy = mouth.quaternion.clone();
    mixer.setTime(2.6);
    // The mouth's rotation chooses its shape.
    expect(mouth.quaternion.angleTo(happy)).toBeGreaterThan(1);
    smile();
    expect(mouth.quaternion.angleTo(happy)).toBeLessThan(0.01);
  },
);
