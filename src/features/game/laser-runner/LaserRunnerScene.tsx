/*
 * Composes the picture of a match and moves the camera sideways with the runner that `run.watched`
 * gives. One `LiveRun` and one `CourseClock` are handed down to the road, beams, avatars and
 * labels, so that they draw from the same snapshot and the same time. The frame callback here
 * advances that clock, while road, avatars and labels just read `clock.now()`; a second `step` in
 * a frame would correct its drift twice.
 */
import { useFrame } from '@react-three/fiber';
import { useRef } from 'react';
import { damp } from '#board-kit/damping.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { useBoardReadyProbe } from '#board-kit/loading/useBoardReadyProbe.ts';
import { defaultSkinModelUrl } from '#board-kit/rig/skinModels.ts';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { laneWidth } from '#rules/laser-runner/course.ts';
import { laneOffsetAt, trackCenterX } from '#rules/laser-runner/runner.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { CharacterPlayer } from '#rules/records/realtime.ts';
import type { CourseClock } from './courseClock.ts';
import { LaserBeams } from './LaserBeams.tsx';
import type { LiveRun } from './liveRun.ts';
import { RivalLabels } from './RivalLabels.tsx';
import { Road } from './Road.tsx';
import { RunnerAvatar } from './RunnerAvatar.tsx';
import { ringColor } from './runnerColors.ts';
import { Skyline } from './Skyline.tsx';

/**
 * The camera and the point it looks at share their x, so the view never turns sideways. It looks
 * down by 2.4 units over a depth of 13.2, about 10 degrees.
 */
const eye = { y: 3.45, z: 6.2 };
const aim = { y: 1.05, z: -7 };

export interface LaserRunnerSceneProps {
  run: LiveRun;
  clock: CourseClock;
  players: readonly CharacterPlayer[];
  nameByPlayerId: ReadonlyMap<UserId, string>;
  userId: UserId | null;
  /** The match has ended. */
  isOver: boolean;
  isPaused: boolean;
  quality: GraphicsQuality;
  labelHost: HTMLElement;
}

/** The runners stay where they are, and the course comes towards them. */
export function LaserRunnerScene(props: LaserRunnerSceneProps) {
  const { clock, isPaused, labelHost, nameByPlayerId, players, quality, run, userId } = props;
  const model = useMediaGltf(defaultSkinModelUrl);
  const report = useBoardReadyProbe();
  // Null until a runner has been watched, so that the camera starts on its target instead of
  // gliding there from the middle.
  const x = useRef<number | null>(null);

  useFrame(({ camera }, seconds) => {
    clock.step(isPaused);
    const { count, startsAt } = run.data;
    const subject = run.watched;
    if (subject) {
      // Before the first snapshot `startsAt` is infinite and the difference is minus infinity; the
      // maximum turns that, and the time before the start, into 0.
      const offset = laneOffsetAt(subject, Math.max(0, clock.now() - startsAt));
      const target = trackCenterX(subject.track, count) + offset * laneWidth;
      // Damping also softens the change to another runner after a fall, when the target may jump
      // by whole tracks.
      x.current = x.current === null ? target : damp(x.current, target, 9, seconds);
    }
    // With nobody left to watch, the camera keeps its last x; 0 is the middle of all tracks.
    const at = x.current ?? 0;
    camera.position.set(at, eye.y, eye.z);
    camera.lookAt(at, aim.y, aim.z);
    report(quality);
  }, frameOrder.scene);

  return (
    <>
      <color attach="background" args={['#070b1d']} />
      <fog attach="fog" args={['#1c1240', 18, 104]} />
      <hemisphereLight args={['#b9c8ff', '#39265e', 1.9]} />
      <directionalLight position={[-3, 6, 7]} intensity={2.2} color="#fff1e0" />
      <directionalLight position={[4, 3, -6]} intensity={1.6} color="#9a7bff" />
      <Skyline />
      <Road run={run} clock={clock} isOver={props.isOver} />
      <LaserBeams run={run} clock={clock} isOver={props.isOver} />
      {players.map((player) => (
        <RunnerAvatar
          key={player.id}
          player={player}
          ringColor={ringColor(player, userId)}
          isOwn={player.id === userId}
          run={run}
          clock={clock}
          model={model}
        />
      ))}
      <RivalLabels
        run={run}
        clock={clock}
        players={players}
        nameByPlayerId={nameByPlayerId}
        userId={userId}
        host={labelHost}
      />
    </>
  );
}
