/*
 * Shows one runner: a skinned body that runs, jumps or lies down, a ring under the feet and the
 * sparks of a fall. Each frame finds the runner in the latest snapshot, derives lane offset and
 * pose from the elapsed time, and writes them straight to the groups without rendering React
 * again. The outer group carries the position and the inner one tilts the body, so the ring never
 * tilts along. The user's own runner is placed exactly, the others are smoothed.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import type { Group, Mesh } from 'three';
import { damp } from '#board-kit/damping.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { createCharacterBody } from '#board-kit/realtime/arena/characterBody.ts';
import { skinModelUrl } from '#board-kit/rig/skinModels.ts';
import { skinIdOfItem } from '#rules/characterSkins.ts';
import { laneWidth } from '#rules/laser-runner/course.ts';
import { laneOffsetAt, type RunnerPose, runnerPoseAt, trackCenterX } from '#rules/laser-runner/runner.ts';
import type { CharacterPlayer } from '#rules/records/realtime.ts';
import type { CourseClock } from './courseClock.ts';
import { FallSparks } from './FallSparks.tsx';
import { footMarkMaterial } from './footMark.ts';
import type { LiveRun } from './liveRun.ts';
import { clothesColor } from './runnerColors.ts';

const height = 1.68;
/**
 * A long gap between frames, such as after a hidden tab, moves the animation on by this much at
 * most.
 */
const longestStepSeconds = 0.05;

/** How the body lies, seen by the runner. */
const tilts: Record<RunnerPose, number> = { run: 0, jump: 0, prone: Math.PI / 2, slide: -1.25 };
/** Poses change softly, but fast: a dodge must be seen at once. */
const tiltRate = 28;
/** Other runners' actions arrive late, so that their characters catch up. */
const catchUpRate = 16;

/**
 * Lying poses have no clip of their own: the body plays `idle` and is tilted.
 */
type Clip = 'idle' | 'walk' | 'fall';

interface RunnerAvatarProps {
  player: CharacterPlayer;
  ringColor: string;
  isOwn: boolean;
  run: LiveRun;
  clock: CourseClock;
  /** The base character, which has the animations. */
  model: Parameters<typeof createCharacterBody>[0];
}

export function RunnerAvatar(props: RunnerAvatarProps) {
  const { player, ringColor, isOwn, run, clock, model } = props;
  const clothes = clothesColor(player);
  const skin = useMediaGltf(skinModelUrl(skinIdOfItem(player.skinItemId)));
  const place = useRef<Group>(null);
  const posture = useRef<Group>(null);
  const mark = useRef<Mesh>(null);
  // The clip now playing, kept in a ref because changing it needs no render.
  const shown = useRef<Clip | null>(null);

  const body = useMemo(() => createCharacterBody(model, skin, height, clothes), [model, skin, clothes]);
  // A new body has no clip playing yet. Forgetting the old one makes the next frame start a clip
  // even if its name is the same.
  useEffect(() => {
    shown.current = null;
    return () => body.release();
  }, [body]);
  const markMaterial = useMemo(() => footMarkMaterial(ringColor), [ringColor]);
  useEffect(() => () => markMaterial.dispose(), [markMaterial]);

  useFrame((_, seconds) => {
    if (!place.current || !posture.current || !mark.current) return;
    const { count, players, startsAt } = run.data;
    const runner = players.find(({ id }) => id === player.id);
    // Read before it is overwritten, as `isExact` below needs the state of the previous frame.
    const wasVisible = place.current.visible;
    place.current.visible = runner?.alive === true;
    if (!runner?.alive) return;

    // Negative before the start, which keeps the runner idle; the pose and lane need the clamped
    // value.
    const time = clock.now() - startsAt;
    const elapsed = Math.max(0, time);
    const { bottom, pose } = runnerPoseAt(runner, elapsed);
    const isLow = pose === 'prone' || pose === 'slide';
    const { position } = place.current;
    const x = trackCenterX(runner.track, count) + laneOffsetAt(runner, elapsed) * laneWidth;
    // Gliding suits a change of lane. A runner who was hidden, or whose place is more than two
    // lanes away, is set down there at once instead of sweeping across the road.
    const isExact = isOwn || !wasVisible || Math.abs(x - position.x) > 2 * laneWidth;
    position.x = isExact ? x : damp(position.x, x, catchUpRate, seconds);
    position.y = isOwn ? bottom : damp(position.y, bottom, catchUpRate, seconds);
    // Undoes the group's height, so the ring stays at 0.02 above the road: at a jump height of 0.8
    // it is placed at -0.78.
    mark.current.position.y = 0.02 - position.y;

    const { rotation, scale } = posture.current;
    rotation.x = damp(rotation.x, tilts[pose], tiltRate, seconds);
    // Tilting turns the body about its feet, so a lying one is lifted a little or half of it would
    // sink into the road.
    posture.current.position.y = damp(posture.current.position.y, isLow ? 0.19 : 0, tiltRate, seconds);
    // Applied before the tilt, so z is the body's depth from front to back. Once it lies down,
    // this makes it flatter above the road.
    scale.z = isLow ? 0.66 : 1;

    const clip: Clip = pose === 'jump' ? 'fall' : time >= 0 && !isLow ? 'walk' : 'idle';
    // Only a change restarts a clip; a reset in every frame would freeze it at its first picture.
    if (clip !== shown.current) {
      if (shown.current) body.actions[shown.current].stop();
      body.actions[clip].reset().play();
      shown.current = clip;
    }
    // The stride quickens evenly from 1.7 to 2.6 over the first 90 seconds and then stays: after
    // 45 seconds it is 2.15.
    body.actions.walk.timeScale = 1.7 + Math.min(elapsed / 90_000, 1) * 0.9;
    body.mixer.update(Math.min(seconds, longestStepSeconds));
  }, frameOrder.characters);

  return (
    <>
      <group ref={place}>
        {/* The model looks at the camera. */}
        <group rotation-y={Math.PI}>
          <group ref={posture}>
            <primitive object={body.character} />
          </group>
        </group>
        <mesh ref={mark} rotation-x={-Math.PI / 2} material={markMaterial}>
          <planeGeometry args={[1.3, 1.3]} />
        </mesh>
      </group>
      <FallSparks runner={place} color={clothes} />
    </>
  );
}
