/*
 * Builds a player's figure from the default model and the chosen skin, places it at its seat and
 * plays the clip for its current motion. Changes of motion fade from the running clip into the
 * next one, and the mixer moves on in each frame. The figure also puts its right hand into the
 * shared `hands` map, from which the bomb's position is read.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import { type AnimationAction, type AnimationClip, LoopOnce, LoopRepeat, Mesh, type Object3D } from 'three';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { findClip } from '#board-kit/rig/clips.ts';
import { createFigure } from '#board-kit/rig/figure.ts';
import { OwnMark } from '#board-kit/rig/OwnMark.tsx';
import { defaultSkinModelUrl, skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { skinIdOfItem } from '#rules/characterSkins.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { GroundPoint } from '../ring.ts';

const characterHeight = 1.75;
const fadeSeconds = 0.08;
/**
 * After a long pause, such as 2 seconds in a hidden tab, the animation moves on by only this much.
 */
const longestStepSeconds = 0.1;

export type BombMotion = 'Idle' | 'HoldBomb' | 'ReceiveBomb' | 'ThrowBomb' | 'Die' | 'Win';

/** Names of each motion's clip, the best one first. */
const clipNames: Record<BombMotion, readonly string[]> = {
  Idle: ['IdleBomb', 'Idle'],
  HoldBomb: ['HoldBomb'],
  ReceiveBomb: ['ReceiveBomb'],
  ThrowBomb: ['ThrowBomb'],
  Die: ['DieBomb', 'Die'],
  Win: ['shoppreview', 'IdleBomb'],
};

/** Undefined when the model has no clip for this motion. */
const resolveBombClip = (clips: readonly AnimationClip[], motion: BombMotion): AnimationClip | undefined =>
  clipNames[motion].map((name) => findClip(clips, name)).find((clip) => clip !== undefined);

interface HotPotatoCharacterProps {
  playerId: UserId;
  seat: GroundPoint;
  skinItemId: string | null;
  color: string;
  motion: BombMotion;
  isOwn: boolean;
  /** Right hands by player id. */
  hands: Map<UserId, Object3D>;
  shadows: boolean;
}

/** A player in the ring, who faces its middle. */
export function HotPotatoCharacter(props: HotPotatoCharacterProps) {
  const { playerId, seat, skinItemId, color, motion, isOwn, hands, shadows } = props;
  const base = useMediaGltf(defaultSkinModelUrl);
  const skin = useMediaGltf(skinModelUrl(skinIdOfItem(skinItemId)));
  const figure = useMemo(() => createFigure(base, skin, characterHeight, color), [base, skin, color]);
  const playing = useRef<AnimationAction | null>(null);

  // Kept apart from building the figure, so that a change of shadows does not restart its
  // animation.
  useEffect(() => {
    figure.character.traverse((mesh) => {
      if (mesh instanceof Mesh) mesh.receiveShadow = shadows;
    });
  }, [figure, shadows]);
  useEffect(() => {
    // A model without this bone leaves no entry, and the bomb is then held at a point in front of
    // the seat.
    const hand = figure.character.getObjectByName('hand_right');
    if (hand) hands.set(playerId, hand);
    return () => {
      hands.delete(playerId);
      // The old action belongs to the released figure's mixer. Cleared, it lets the effect below
      // start the new figure's clip without fading from it.
      playing.current = null;
      figure.release();
    };
  }, [figure, hands, playerId]);

  useEffect(() => {
    const { character, mixer } = figure;
    const clip = resolveBombClip(character.animations, motion);
    const last = playing.current;
    // A missing clip leaves the last one running. Two motions can share a clip, as `Win` falls
    // back to `IdleBomb`, which then plays on without a restart.
    if (!clip || last?.getClip() === clip) return;
    // The mixer returns the same action for the same clip, so one that has finished or faded out
    // must be reset before it can be seen again.
    const next = mixer.clipAction(clip).reset().setEffectiveWeight(1).play();
    const isLoop = motion === 'Idle' || motion === 'HoldBomb' || motion === 'Win';
    // Throwing, catching and dying play once and, through the clamp below, hold their last pose;
    // otherwise the dead would not stay down.
    next.setLoop(isLoop ? LoopRepeat : LoopOnce, Number.POSITIVE_INFINITY);
    next.clampWhenFinished = true;
    if (last) next.crossFadeFrom(last, fadeSeconds, false);
    // Who was out before the scene was built does not fall again.
    else if (motion === 'Die') next.time = clip.duration;
    playing.current = next;
  }, [figure, motion]);

  useFrame((_, seconds) => {
    figure.mixer.update(Math.min(seconds, longestStepSeconds));
  }, frameOrder.characters);

  // The seat at (0, -2.4) gets a turn of 0, so the model must look along +z by itself to face the
  // middle.
  return (
    <group position={[seat.x, 0, seat.z]} rotation-y={Math.atan2(-seat.x, -seat.z)}>
      <primitive object={figure.character} />
      {isOwn && motion !== 'Die' && <OwnMark color="#0a6cff" />}
    </group>
  );
}
