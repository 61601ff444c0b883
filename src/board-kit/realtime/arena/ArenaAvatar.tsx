/*
 * Shows one character of the match and moves it each frame to the pose that the shared `poses` ref
 * holds for its id. The frame callback reads that list, decides what is visible, places the group,
 * and then animates the body. Animation has a fixed order: the addition takes back its bone
 * changes, the clip is chosen, the mixer advances, and the addition is applied again. Refs and the
 * group's own transform carry the last displayed state into the next frame, so comparisons with
 * them must come before they are overwritten.
 */
import { useFrame } from '@react-three/fiber';
import { type RefObject, useEffect, useMemo, useRef } from 'react';
import type { Group, Mesh } from 'three';
import { MathUtils } from 'three';
import { skinIdOfItem } from '#rules/characterSkins.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { arenaRunSpeed } from '#rules/sharedCharacter.ts';
import { dampAngle } from '../../damping.ts';
import { frameOrder } from '../../frameOrder.ts';
import { useMediaGltf } from '../../loading/modelLoading.ts';
import { defaultSkinModelUrl, skinModelUrl } from '../../rig/skinModels.ts';
import type { SnapshotBuffer } from '../snapshotBuffer.ts';
import type { ArenaGame } from './arenaGame.ts';
import { type CharacterBody, createCharacterBody } from './characterBody.ts';
import { createContactShadow } from './contactShadow.ts';
import { crossedStepPhase, playFootstep } from './footsteps.ts';
import { NameLabel } from './NameLabel.tsx';
import { hidesSubject } from './sightLine.ts';

const characterHeight = 1.85;
const longestStepSeconds = 0.05;
const fadeSeconds = 0.14;
/** A character closer to the camera than this would fill the screen. */
const leastViewDistance = 1.2;
const chestHeight = 1.2;

type Motion = ArenaPlayerPose['motion'];

/** Fades to the clip of a new motion; after a landing it starts at once. */
function changeMotion({ actions, mixer }: CharacterBody, from: Motion | null, to: Motion): void {
  // Called every frame, so an unchanged motion must leave the running clip alone instead of
  // rewinding it.
  if (from === to) return;
  const hasLanded = from === 'fall';
  if (hasLanded) mixer.stopAllAction();
  // Three.js disables an action that has faded out to zero, so it must be reset before it can play
  // again.
  const next = actions[to].reset().setEffectiveWeight(1).play();
  if (from && !hasLanded) next.crossFadeFrom(actions[from], fadeSeconds, false);
}

interface ArenaAvatarProps {
  game: ArenaGame;
  spawn: ArenaPlayerPose;
  /** As displayed now, of all characters. */
  poses: RefObject<ArenaPlayerPose[]>;
  playback: SnapshotBuffer;
  skinItemId: string | null;
  color: string;
  /** Null for the user's own character. */
  name: string | null;
  labelHost: HTMLElement;
  /** UUID of the player whom the camera follows. */
  followId: UserId | undefined;
  /** The followed player hears the footsteps. */
  hasFootsteps: boolean;
  hasShadows: boolean;
}

export function ArenaAvatar(props: ArenaAvatarProps) {
  const { game, spawn, poses, playback, skinItemId, color, name, labelHost, followId, hasShadows } = props;
  const base = useMediaGltf(defaultSkinModelUrl);
  const skin = useMediaGltf(skinModelUrl(skinIdOfItem(skinItemId)));
  const group = useRef<Group>(null);
  const ring = useRef<Mesh>(null);
  const shown = useRef<Motion | null>(null);
  const lastStep = useRef(-1);

  const body = useMemo(() => createCharacterBody(base, skin, characterHeight, color), [base, skin, color]);
  // A new body has no clip playing. Forgetting the shown motion makes the next frame start one
  // without fading from an action that never ran.
  useEffect(() => {
    shown.current = null;
    return () => body.release();
  }, [body]);
  const addition = useMemo(() => game.addTo?.(body.character, color), [game, body, color]);
  useEffect(() => () => addition?.release(), [addition]);

  const shadow = useMemo(() => (hasShadows ? null : createContactShadow()), [hasShadows]);
  // React Three Fiber does not dispose objects passed to `<primitive>`, so the shadow's geometry
  // and material are released here.
  useEffect(
    () => () => {
      shadow?.geometry.dispose();
      shadow?.material.dispose();
    },
    [shadow],
  );

  useFrame(({ camera }, frameSeconds) => {
    const place = group.current;
    if (!place) return;
    const pose = poses.current.find(({ id }) => id === spawn.id);
    place.visible = pose !== undefined && pose.y > -10;
    if (!pose) return;
    const { position: eye } = camera;
    // Hides the whole group, and the name with it, because the label checks the group's
    // visibility. The distance is taken to the chest, 1.2 above the feet.
    if (Math.hypot(eye.x - pose.x, eye.y - pose.y - chestHeight, eye.z - pose.z) < leastViewDistance) {
      place.visible = false;
    }
    const followed = poses.current.find(({ id }) => id === followId);
    const { character } = body;
    // Hides just the figure, so ring and shadow still mark the place. Both poses come from the
    // same list, so identity is enough to exempt the followed character. The last argument tells
    // whether the figure is hidden at the moment.
    character.visible =
      !followed ||
      followed === pose ||
      !hidesSubject(eye, followed, pose, characterHeight, !character.visible);
    const { motion } = pose;
    // On the first frame and after a fall the yaw is set at once instead of turning there
    // gradually.
    const isNew = shown.current === null || (shown.current === 'fall' && motion !== 'fall');
    // Must be measured before the next line overwrites the position of the previous frame.
    const moved = Math.hypot(pose.x - place.position.x, pose.z - place.position.z);
    place.position.set(pose.x, pose.y, pose.z);
    place.rotation.y = isNew ? pose.yaw : dampAngle(place.rotation.y, pose.yaw, 20, frameSeconds);
    if (ring.current) ring.current.visible = motion !== 'fall';
    if (shadow) {
      shadow.visible = motion !== 'fall';
      // It stays on the ground while the character jumps.
      shadow.position.y = 0.014 - pose.y;
    }

    addition?.restore();
    changeMotion(body, shown.current, motion);
    shown.current = motion;
    const { walk } = body.actions;
    if (motion === 'walk') {
      // Matches the stride to the speed: half of `arenaRunSpeed` plays at 0.5, a pose without a
      // speed at 1, and a very slow walk still at 0.3.
      walk.timeScale = MathUtils.clamp((pose.speed ?? arenaRunSpeed) / arenaRunSpeed, 0.3, 1.2);
    }
    // After a stall of 0.2 s the animation advances by 0.05 s at most, before the game's pace is
    // applied.
    const seconds = Math.min(frameSeconds, longestStepSeconds) * (game.paceOf?.(playback) ?? 1);
    const walkedBefore = walk.time;
    body.mixer.update(seconds);

    // Steps sound only on the ground and while the character really moves. A shift of 1 unit or
    // more in one frame is left silent.
    const isStepping =
      props.hasFootsteps &&
      followed &&
      motion === 'walk' &&
      moved > 0.0001 &&
      moved < 1 &&
      Math.abs(pose.y) < 0.015;
    if (isStepping && crossedStepPhase(walkedBefore, walk.time, walk.getClip().duration)) {
      // Zero for the followed character itself, whose steps are therefore the nearest.
      const distance = Math.hypot(pose.x - followed.x, pose.y - followed.y, pose.z - followed.z);
      lastStep.current = playFootstep(distance, lastStep.current);
    }
    addition?.update(pose, place.quaternion, seconds);
  }, frameOrder.characters);

  return (
    <group ref={group} position={[spawn.x, spawn.y, spawn.z]} rotation-y={spawn.yaw}>
      <primitive object={body.character} />
      {addition?.part && <primitive object={addition.part} />}
      {shadow && <primitive object={shadow} />}
      <mesh ref={ring} position-y={0.02} rotation-x={-Math.PI / 2}>
        <ringGeometry args={[0.38, 0.44, 32]} />
        <meshBasicMaterial color={color} transparent opacity={hasShadows ? 0.7 : 0.85} depthWrite={false} />
      </mesh>
      {name !== null && (
        <NameLabel
          host={labelHost}
          name={name}
          playerId={spawn.id}
          color={color}
          height={game.labelHeight}
          subject={group}
          figure={body.character}
          lowest={-0.8}
        />
      )}
    </group>
  );
}
