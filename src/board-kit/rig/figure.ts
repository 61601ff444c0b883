import { AnimationMixer, Box3, Mesh, type Object3D } from 'three';
import { cloneCharacterWithSkin } from './characterSkin.ts';
import { releaseCharacter } from './cloneModel.ts';
import { dyeClothes } from './clothes.ts';

export interface CharacterModel {
  scene: Object3D;
  animations: Object3D['animations'];
}

/** Scales a character to this height and stands it on the ground. */
export function standUpright(character: Object3D, height: number) {
  const box = new Box3().setFromObject(character);
  const scale = height / (box.max.y - box.min.y || 1);
  character.scale.multiplyScalar(scale);
  character.position.y -= box.min.y * scale;
}

/**
 * A new character with this skin, which stands on the ground and can be animated. Who has no skin wears clothes of
 * the given colour, so that players can be told apart.
 */
export function createFigure(base: CharacterModel, skin: CharacterModel, height: number, clothes: string) {
  const character = cloneCharacterWithSkin(
    base.scene,
    skin.scene,
    skin.scene !== base.scene,
    base.animations,
  );
  const ownMaterials = skin.scene === base.scene ? dyeClothes(character, clothes) : [];
  standUpright(character, height);
  character.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    mesh.castShadow = true;
    // Its bounding box is that of the rest pose.
    mesh.frustumCulled = false;
  });
  const mixer = new AnimationMixer(character);
  return {
    character,
    mixer,
    release() {
      mixer.stopAllAction();
      mixer.uncacheRoot(character);
      releaseCharacter(character);
      for (const material of ownMaterials) material.dispose();
    },
  };
}
