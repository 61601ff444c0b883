/*
 * Turns loaded models into animated figures for a scene. `createFigure` clones the base with a
 * skin, scales it and gives it a mixer; `createCharacterBody` adds the actions for the three
 * motions. Nothing plays yet: the caller starts actions and advances the mixer, and calls
 * `release` when the figure is no longer needed.
 */
import { type AnimationAction, AnimationMixer, Box3, LoopOnce, Mesh, type Object3D } from 'three';
import { cloneCharacterWithSkin } from '#runtime/rig/characterSkin.ts';
import { findClip } from '#runtime/rig/clips.ts';
import { releaseCharacter } from '#runtime/rig/cloneModel.ts';
import type { ArenaPlayerPose } from '#runtime/rules/records/realtime.ts';

export const arenaClipNames = { idle: 'ArenaStand', walk: 'ArenaWalk', fall: 'ArenaFall' } as const;

interface CharacterModel {
  scene: Object3D;
  animations: Object3D['animations'];
}

/** Scales a character to this height and stands it on the ground. */
export function standUpright(character: Object3D, height: number) {
  const box = new Box3().setFromObject(character);
  // A model without height would divide by zero, so 1 stands in.
  const scale = height / (box.max.y - box.min.y || 1);
  character.scale.multiplyScalar(scale);
  // The box was measured before scaling, so its bottom is scaled too: with height 1 and a box from
  // -0.1 to 1.9, the scale is 0.5 and the body rises by 0.05.
  character.position.y -= box.min.y * scale;
}

/** A new character with this skin, which stands on the ground and can be animated. */
export function createFigure(base: CharacterModel, skin: CharacterModel, height: number) {
  const character = cloneCharacterWithSkin(
    base.scene,
    skin.scene,
    skin.scene !== base.scene,
    base.animations,
  );
  standUpright(character, height);
  character.traverse((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    mesh.castShadow = true;
    // Bones can carry a body out of the bounds that culling tests, and it would vanish while still
    // in view.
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
    },
  };
}

/** A character whose three movements can be played. */
export function createCharacterBody(base: CharacterModel, skin: CharacterModel, height: number) {
  const figure = createFigure(base, skin, height);
  const { character, mixer } = figure;
  const actionOf = (name: string): AnimationAction => {
    const clip = findClip(character.animations, name);
    // Fails while the body is built, not later when the motion is first played.
    if (!clip) throw new Error(`Missing ${name} animation in the Arena character`);
    return mixer.clipAction(clip);
  };
  const actions: Record<ArenaPlayerPose['motion'], AnimationAction> = {
    idle: actionOf(arenaClipNames.idle),
    walk: actionOf(arenaClipNames.walk),
    fall: actionOf(arenaClipNames.fall),
  };
  actions.fall.setLoop(LoopOnce, 1);
  // Holds the last frame of the fall; otherwise the body would leave that pose once the clip ends.
  actions.fall.clampWhenFinished = true;
  return { ...figure, actions };
}

export type CharacterBody = ReturnType<typeof createCharacterBody>;
