import { AnimationMixer, Mesh, type Object3D } from 'three';
import { standUpright } from '#runtime/realtime/arena/characterBody.ts';
import { cloneCharacterWithSkin } from '#runtime/rig/characterSkin.ts';
import { releaseCharacter } from '#runtime/rig/cloneModel.ts';
import { attachGunGrip } from '#runtime/rig/gunGrip.ts';
import { createUpperBodyPose } from '#runtime/rig/upperBodyPose.ts';

const characterHeight = 1.75;

export interface SeatedBones {
  hand: Object3D | undefined;
  gunGrip: Object3D | undefined;
  chest: Object3D | undefined;
  head: Object3D | undefined;
}

interface Model {
  scene: Object3D;
  animations: Object3D['animations'];
}

/** A new character with this skin, ready to sit down. */
export function createSeatedBody(base: Model, skin: Model, shadows: boolean) {
  const character = cloneCharacterWithSkin(
    base.scene,
    skin.scene,
    skin.scene !== base.scene,
    base.animations,
  );
  standUpright(character, characterHeight);
  character.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    mesh.castShadow = shadows;
    mesh.receiveShadow = shadows;
    // Its bounding box is that of the standing character.
    mesh.frustumCulled = false;
  });
  const hand = character.getObjectByName('hand_right');
  const bones: SeatedBones = {
    hand,
    gunGrip: hand && attachGunGrip(hand),
    chest: character.getObjectByName('chest'),
    head: character.getObjectByName('head'),
  };
  const mixer = new AnimationMixer(character);
  return {
    character,
    bones,
    mixer,
    pose: createUpperBodyPose(character, bones.head, bones.chest, bones.gunGrip),
    release() {
      mixer.stopAllAction();
      mixer.uncacheRoot(character);
      releaseCharacter(character);
    },
  };
}

export type SeatedBody = ReturnType<typeof createSeatedBody>;
