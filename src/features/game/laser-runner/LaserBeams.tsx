/*
 * Draws the laser beams of the nearest waves as instanced boxes with a glowing plane around each.
 * Every frame rewrites the instances from the match clock and the rules' beam functions, so no
 * beam keeps a position of its own. The mirrored meshes share the instance matrices of the
 * originals and need only the same count. Beam layouts are remembered per seed, wave and track,
 * since only their angle changes with time.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import {
  AdditiveBlending,
  BoxGeometry,
  DynamicDrawUsage,
  type InstancedBufferAttribute,
  InstancedMesh,
  MeshBasicMaterial,
  Object3D,
  PlaneGeometry,
  ShaderMaterial,
} from 'three';
import { damp } from '#board-kit/damping.ts';
import { frameOrder } from '#board-kit/frameOrder.ts';
import {
  beamAngleAt,
  type LaserBeam,
  runnerDistance,
  waveBeams,
  waveSpacing,
} from '#rules/laser-runner/course.ts';
import { trackCenterX } from '#rules/laser-runner/runner.ts';
import type { CourseClock } from './courseClock.ts';
import type { LiveRun } from './liveRun.ts';

const shownWaves = 4;
/** Of eight tracks with up to four beams each. */
const maxBeams = shownWaves * 8 * 4;
/**
 * One frame needs at most 4 * 8 = 32 entries with eight tracks, so clearing is rare and costs one
 * frame of computing them anew.
 */
const maxRemembered = 192;
/** A wave disappears this far behind the runners, and gets thinner until then. */
const passedLength = 2;

/** Beams of other tracks are thinner, so that the runner's own stand out. */
const otherTracks = 0.55;

const createGlow = () =>
  new ShaderMaterial({
    blending: AdditiveBlending,
    transparent: true,
    depthWrite: false,
    toneMapped: false,
    vertexShader: /* glsl */ `
      varying vec2 place;
      varying float strength;
      void main() {
        place = uv;
        vec4 seen = modelViewMatrix * instanceMatrix * vec4(position, 1.0);
        strength = 1.0 - 0.7 * smoothstep(45.0, 125.0, -seen.z);
        gl_Position = projectionMatrix * seen;
      }`,
    fragmentShader: /* glsl */ `
      varying vec2 place;
      varying float strength;
      void main() {
        float across = abs(2.0 * place.y - 1.0);
        float ends = smoothstep(0.0, 0.14, place.x) * smoothstep(0.0, 0.14, 1.0 - place.x);
        float intensity = exp(-4.8 * across) * (1.0 - smoothstep(0.5, 1.0, across)) * ends;
        gl_FragColor = vec4(1.0, 0.045, 0.19, 0.93 * intensity * strength);
        #include <colorspace_fragment>
      }`,
  });

function createBeams() {
  const cores = new InstancedMesh(
    new BoxGeometry(),
    new MeshBasicMaterial({ color: '#ffd3e0', toneMapped: false }),
    maxBeams,
  );
  const glows = new InstancedMesh(new PlaneGeometry(), createGlow(), maxBeams);
  /** The same beams upside down, below the road. */
  const mirrored = [cores, glows].map((mesh) => {
    // Created with no instances of its own, as the next line replaces its matrices with the shared
    // ones.
    const reflection = new InstancedMesh(mesh.geometry, mesh.material, 0);
    reflection.instanceMatrix = mesh.instanceMatrix;
    return reflection;
  });
  const meshes = [cores, glows, ...mirrored];
  for (const mesh of meshes) {
    mesh.frustumCulled = false;
    mesh.instanceMatrix.setUsage(DynamicDrawUsage);
  }
  return { cores, glows, mirrored, meshes };
}

/**
 * One scratch object for all beams: set position, rotation and scale, then call put before the
 * next change.
 */
const place = new Object3D();

function put(mesh: { instanceMatrix: InstancedBufferAttribute }, index: number) {
  place.updateMatrix();
  // Sixteen numbers for each matrix. The index must stay below maxBeams, as writes past the end of
  // a typed array are silently lost.
  place.matrix.toArray(mesh.instanceMatrix.array, index * 16);
}

interface LaserBeamsProps {
  run: LiveRun;
  clock: CourseClock;
  /** Switches the beams off. */
  isOver: boolean;
}

/** The beams of the next waves on all tracks. */
export function LaserBeams({ run, clock, isOver }: LaserBeamsProps) {
  const power = useRef(1);
  const { cores, glows, meshes, mirrored } = useMemo(createBeams, []);
  const remembered = useMemo(() => new Map<string, LaserBeam[]>(), []);
  useEffect(
    () => () => {
      // The reflections share these geometries and materials, so disposing of the originals covers
      // them.
      for (const mesh of [cores, glows]) {
        mesh.dispose();
        mesh.geometry.dispose();
      }
      for (const material of [cores.material, glows.material].flat()) material.dispose();
    },
    [cores, glows],
  );

  const beamsOf = (seed: number, wave: number, track: number) => {
    const key = `${seed}/${wave}/${track}`;
    const known = remembered.get(key);
    if (known) return known;
    const beams = waveBeams(seed, wave, track);
    remembered.set(key, beams);
    return beams;
  };

  useFrame(({ camera }, seconds) => {
    const { count, seed, startsAt } = run.data;
    // Undefined when nobody is watched; then no track matches and all beams get the thinner size.
    const watchedTrack = run.watched?.track;
    power.current = damp(power.current, isOver ? 0 : 1, 8, seconds);
    // Held at 0 before the start, so the first waves wait in their opening position.
    const elapsed = Math.max(0, clock.now() - startsAt);
    const distance = runnerDistance(elapsed);
    // Wave n stands at (n + 1) * waveSpacing. The floor picks the first one less than passedLength
    // behind the runners, so nearness below never turns negative.
    const first = Math.max(0, Math.floor((distance - passedLength) / waveSpacing));
    if (remembered.size > maxRemembered) remembered.clear();
    let index = 0;
    for (let wave = first; wave < first + shownWaves; wave += 1) {
      const z = distance - (wave + 1) * waveSpacing;
      // Ahead of the runners z is negative and the share is capped at 1; at z = 1, halfway through
      // passedLength, it is 0.5. Power scales it too, so beams shrink to nothing once the match is
      // over.
      const nearness = power.current * Math.min(1, 1 - z / passedLength);
      for (let track = 0; track < count; track += 1) {
        const centre = trackCenterX(track, count);
        const thickness = nearness * (track === watchedTrack ? 1 : otherTracks);
        for (const beam of beamsOf(seed, wave, track)) {
          const angle = beamAngleAt(beam, elapsed);
          place.position.set(centre + beam.x, beam.y, z);
          place.rotation.set(0, 0, angle, 'ZYX');
          place.scale.set(beam.length, 0.075 * thickness, 0.075 * thickness);
          put(cores, index);
          // Turned around the beam until it faces the camera.
          const away = camera.position.clone().sub(place.position);
          // Only the part of the camera's direction across the beam counts. For a level beam with
          // the camera 3 above and 3 in front, atan2(-3, 3) tilts the plane by -45 degrees, so it
          // faces up and forwards.
          const turn = Math.atan2(away.x * Math.sin(angle) - away.y * Math.cos(angle), away.z);
          // The order ZYX applies turn around the beam's own length before the angle; with the
          // default XYZ the plane would leave the beam's line.
          place.rotation.set(turn, 0, angle, 'ZYX');
          // The glow reaches 0.23 past each end, because its shader fades out towards the ends.
          place.scale.set(beam.length + 0.46, 0.95 * thickness, 1);
          put(glows, index);
          index += 1;
        }
      }
    }
    // Instances beyond the count keep old matrices but are not drawn.
    for (const mesh of meshes) mesh.count = index;
    cores.instanceMatrix.needsUpdate = true;
    glows.instanceMatrix.needsUpdate = true;
  }, frameOrder.characters);

  return (
    <>
      <primitive object={cores} />
      <primitive object={glows} />
      <group scale-y={-1}>
        {mirrored.map((mesh) => (
          <primitive key={mesh.id} object={mesh} renderOrder={-2} />
        ))}
      </group>
    </>
  );
}
