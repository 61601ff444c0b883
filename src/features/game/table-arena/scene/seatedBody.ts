import { Mesh, type Object3D, type Quaternion, Vector3 } from 'three';
import { type CharacterModel, createFigure } from '#board-kit/rig/figure.ts';
import { attachGunGrip } from '#board-kit/rig/gunGrip.ts';
import { createUpperBodyPose } from '#board-kit/rig/upperBodyPose.ts';

const characterHeight = 1.75;

export interface SeatedBones {
  hand: Object3D | undefined;
  gunGrip: Object3D | undefined;
  chest: Object3D | undefined;
  head: Object3D | undefined;
  /** From the head's joint to the top of hair or hat. */
  headHeight: number;
}

/** Returns a function that lets the character smile, for after each step of its animation: at rest, mouths smile. */
export function createSmile(character: Object3D): () => void {
  const face: { bone: Object3D; rest: Quaternion }[] = [];
  character.traverse((bone) => {
    if (/brow|mouth/i.test(bone.name)) face.push({ bone, rest: bone.quaternion.clone() });
  });
  return () => {
    for (const { bone, rest } of face) bone.quaternion.copy(rest);
  };
}

/** A new character with this skin, ready to sit down. */
export function createSeatedBody(
  base: CharacterModel,
  skin: CharacterModel,
  clothes: string,
  receivesShadows: boolean,
) {
  const figure = createFigure(base, skin, characterHeight, clothes);
  const { character } = figure;
  character.traverse((mesh) => {
    if (mesh instanceof Mesh) mesh.receiveShadow = receivesShadows;
  });
  const hand = character.getObjectByName('hand_right');
  const head = character.getObjectByName('head');
  character.updateWorldMatrix(true, true);
  const bones: SeatedBones = {
    hand,
    gunGrip: hand && attachGunGrip(hand),
    chest: character.getObjectByName('chest'),
    head,
    headHeight: head ? characterHeight - head.getWorldPosition(new Vector3()).y : 0,
  };
  const pose = createUpperBodyPose(character, bones.head, bones.chest, bones.gunGrip);
  return { ...figure, bones, pose, smile: createSmile(character) };
}
