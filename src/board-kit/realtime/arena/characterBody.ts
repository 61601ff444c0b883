/*
 * Builds a figure and adds one mixer action for each motion a pose can have, so the caller picks a
 * clip directly by the pose's motion.
 */
import { type AnimationAction, LoopOnce } from 'three';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { findClip } from '../../rig/clips.ts';
import { type CharacterModel, createFigure } from '../../rig/figure.ts';

export const arenaClipNames = { idle: 'ArenaStand', walk: 'ArenaWalk', fall: 'ArenaFall' } as const;

/** A character whose three movements can be played. */
export function createCharacterBody(
  base: CharacterModel,
  skin: CharacterModel,
  height: number,
  clothes: string,
) {
  const figure = createFigure(base, skin, height, clothes);
  const { character, mixer } = figure;
  const actionOf = (name: string): AnimationAction => {
    const clip = findClip(character.animations, name);
    // Fails while the body is created, not later when the motion is first needed.
    if (!clip) throw new Error(`Missing ${name} animation in the Arena character`);
    return mixer.clipAction(clip);
  };
  const actions: Record<ArenaPlayerPose['motion'], AnimationAction> = {
    idle: actionOf(arenaClipNames.idle),
    walk: actionOf(arenaClipNames.walk),
    fall: actionOf(arenaClipNames.fall),
  };
  // Falling plays once and then holds its last frame, however long the character stays in the air.
  actions.fall.setLoop(LoopOnce, 1);
  actions.fall.clampWhenFinished = true;
  return { ...figure, actions };
}

export type CharacterBody = ReturnType<typeof createCharacterBody>;
