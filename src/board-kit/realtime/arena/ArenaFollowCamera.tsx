import { useFrame, useThree } from '@react-three/fiber';
import { type RefObject, useEffect, useRef } from 'react';
import { MathUtils, PerspectiveCamera } from 'three';
import type { UserId } from '#rules/records/ids.ts';
import type { ArenaPlayerPose } from '#rules/records/realtime.ts';
import { damp, dampAngle } from '../../damping.ts';
import { frameOrder } from '../../frameOrder.ts';
import type { OrbitCamera } from './arenaGame.ts';

/** Direction of the camera in radians; the board turns it and the camera follows. */
export interface ArenaOrbit {
  yaw: number;
  pitch: number;
  /** The yaw that is displayed now; the stick's directions refer to it. */
  renderedYaw: number;
}

/** Tangent of half the horizontal field of view. */
const halfWidth = Math.tan(MathUtils.degToRad(26));
/** A character that moves further than this in one frame was put elsewhere. */
const longestFollowedStep = 5;
/** The camera does not follow a fall further down than this. */
const lowestFocus = -1.7;

/** The point that the camera circles around. */
interface Focus {
  x: number;
  y: number;
  z: number;
  /** Of the followed character. */
  motion: ArenaPlayerPose['motion'];
}

/** Glides after the character, and jumps with it when it was put elsewhere. */
export function moveFocus(last: Focus | null, { motion, x, y, z }: ArenaPlayerPose, seconds: number): Focus {
  const target = { x, y: Math.max(lowestFocus, y), z, motion };
  const hasLanded = last?.motion === 'fall' && motion !== 'fall';
  if (!last || hasLanded || Math.hypot(x - last.x, z - last.z) > longestFollowedStep) return target;
  return {
    x: damp(last.x, target.x, 13, seconds),
    y: damp(last.y, target.y, 10, seconds),
    z: damp(last.z, target.z, 13, seconds),
    motion,
  };
}

interface ArenaFollowCameraProps {
  followId: UserId | undefined;
  poses: RefObject<ArenaPlayerPose[]>;
  orbit: ArenaOrbit;
  camera: OrbitCamera;
}

/** Circles around one character at the orbit's angles. */
export function ArenaFollowCamera({ followId, poses, orbit, camera: view }: ArenaFollowCameraProps) {
  const camera = useThree((state) => state.camera);
  const size = useThree((state) => state.size);
  const focus = useRef<Focus | null>(null);
  const pitch = useRef(orbit.pitch);

  useEffect(() => {
    if (!(camera instanceof PerspectiveCamera)) return;
    const aspect = size.width / Math.max(1, size.height);
    const vertical = MathUtils.radToDeg(2 * Math.atan(halfWidth / aspect));
    camera.fov = MathUtils.clamp(vertical, 49, 97);
    camera.updateProjectionMatrix();
  }, [camera, size]);

  useFrame((_, seconds) => {
    const subject = poses.current.find(({ id }) => id === followId) ?? poses.current[0];
    if (!subject) return;
    orbit.renderedYaw = dampAngle(orbit.renderedYaw, orbit.yaw, 20, seconds);
    pitch.current = damp(pitch.current, orbit.pitch, 17, seconds);
    const at = moveFocus(focus.current, subject, seconds);
    focus.current = at;

    const { distance, lookAhead } = view;
    const [sin, cos] = [Math.sin(orbit.renderedYaw), Math.cos(orbit.renderedYaw)];
    const back = distance * Math.cos(pitch.current);
    const height = Math.max(1.25, at.y + 1.45 + distance * Math.sin(pitch.current));
    camera.position.set(at.x - sin * back, height, at.z - cos * back);
    camera.lookAt(at.x + sin * lookAhead, at.y + 1.03 + 0.4 * lookAhead, at.z + cos * lookAhead);
  }, frameOrder.camera);

  return null;
}
