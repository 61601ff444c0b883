import { useFrame, useThree } from '@react-three/fiber';
import { useEffect, useRef, useState } from 'react';
import { PerspectiveCamera } from 'three';
import { damp } from '#board-kit/damping.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { useMediaGltf } from '#board-kit/loading/modelLoading.ts';
import { useBoardReadyProbe } from '#board-kit/loading/useBoardReadyProbe.ts';
import { defaultSkinModelUrl } from '#board-kit/rig/skinModels.ts';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { laneWidth, trackWidth } from '#rules/laser-runner/course.ts';
import { laneOffsetAt, trackCenterX } from '#rules/laser-runner/runner.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { CharacterPlayer } from '#rules/records/realtime.ts';
import type { CourseClock } from './courseClock.ts';
import { LaserBeams } from './LaserBeams.tsx';
import type { LiveRun } from './liveRun.ts';
import { RivalLabels } from './RivalLabels.tsx';
import { Road } from './Road.tsx';
import { RunnerAvatar } from './RunnerAvatar.tsx';
import { RoadView } from './roadView.ts';
import { ringColor } from './runnerColors.ts';
import { Skyline } from './Skyline.tsx';

const eye = { y: 3.45, z: 6.2 };
const aim = { y: 1.05, z: -7 };
/** Half of the width that a narrow screen still shows beside the runner. */
const leastHalfWidth = trackWidth / 2 + 1.6;
/** Part of the runner's steps aside that the camera makes too, while the other tracks are drawn narrower. */
const calmFollowing = 0.4;

/**
 * How far the camera steps back on a narrow screen, in units. It also rises and looks further ahead, so that the waves
 * do not hide each other.
 */
const stepBack = (halfWidth: number) => Math.max(0, leastHalfWidth / halfWidth - eye.z);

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
  const camera = useThree((state) => state.camera);
  const size = useThree((state) => state.size);
  const report = useBoardReadyProbe();
  const x = useRef<number | null>(null);
  const back = useRef(0);
  const [view] = useState(() => new RoadView());

  // biome-ignore lint/correctness/useExhaustiveDependencies: the camera's aspect follows the size
  useEffect(() => {
    if (!(camera instanceof PerspectiveCamera)) return;
    const halfWidth = Math.tan((camera.fov * Math.PI) / 360) * camera.aspect;
    back.current = stepBack(halfWidth);
    view.fit(halfWidth * (eye.z + back.current));
  }, [camera, size, view]);

  useFrame((_, seconds) => {
    clock.step(isPaused);
    const { count, startsAt } = run.data;
    const subject = run.watched;
    if (subject) {
      const offset = laneOffsetAt(subject, Math.max(0, clock.now() - startsAt));
      const centre = trackCenterX(subject.track, count);
      view.follow(centre, seconds);
      const target = centre + offset * laneWidth * (view.narrowing < 1 ? calmFollowing : 1);
      x.current = x.current === null ? target : damp(x.current, target, 9, seconds);
    }
    const at = x.current ?? 0;
    camera.position.set(at, eye.y + 0.45 * back.current, eye.z + back.current);
    camera.lookAt(at, aim.y, aim.z - 1.2 * back.current);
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
      <Road run={run} clock={clock} view={view} isOver={props.isOver} />
      <LaserBeams run={run} clock={clock} view={view} isOver={props.isOver} />
      {players.map((player) => (
        <RunnerAvatar
          key={player.id}
          player={player}
          ringColor={ringColor(player, userId)}
          isOwn={player.id === userId}
          run={run}
          clock={clock}
          view={view}
          model={model}
        />
      ))}
      <RivalLabels
        run={run}
        clock={clock}
        view={view}
        players={players}
        nameByPlayerId={nameByPlayerId}
        userId={userId}
        host={labelHost}
      />
    </>
  );
}
