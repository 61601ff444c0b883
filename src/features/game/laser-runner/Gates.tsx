/*
 * Builds a row of glowing gates and slides it past the camera to show speed. The gates are
 * instances, so the whole row takes three meshes: lights, pillars and an upside-down copy of the
 * lights. Only the parent group moves, and it wraps after a full cycle of colours, so a short row
 * looks endless. The distance comes from the match clock, so the row does not drift from the run.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useMemo, useRef } from 'react';
import {
  AdditiveBlending,
  BoxGeometry,
  type BufferGeometry,
  Color,
  type Group,
  InstancedMesh,
  Matrix4,
  MeshBasicMaterial,
  MeshStandardMaterial,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { frameOrder } from '#board-kit/frameOrder.ts';
import { runnerDistance } from '#rules/laser-runner/course.ts';
import type { CourseClock } from './courseClock.ts';
import type { LiveRun } from './liveRun.ts';

const spacing = 9;
/**
 * The row reaches from z = 6 to 6 - 9 * 14 = -120.
 */
const gateCount = 15;
const pillarHeight = 10;
const tilt = 0.085;
const colors = ['#41dee5', '#9983ff'];

/** A straight bar between two points. */
function bar(from: Vector3, to: Vector3, thickness: number): BufferGeometry {
  const way = to.clone().sub(from);
  const box = new BoxGeometry(thickness, way.length(), thickness);
  // The box stands along y, and this turns it towards the target: a way of (1, 0) gives -90
  // degrees, which lays it along x. Differences in z are ignored, so both ends should have the
  // same depth.
  box.rotateZ(-Math.atan2(way.x, way.y));
  const middle = from.clone().add(to).multiplyScalar(0.5);
  return box.translate(middle.x, middle.y, middle.z);
}

/** The light of a gate: a strip on each pillar and a pointed arch between them. */
function createLights(halfWidth: number): BufferGeometry {
  // The pillar leans inwards, so its top is sin(0.085) * 10, about 0.85, nearer to the middle than
  // its foot.
  const top = halfWidth - Math.sin(tilt) * pillarHeight;
  const rise = Math.min(9, 2 + halfWidth * 0.5);
  const steps = 12;
  const arch = Array.from({ length: steps + 1 }, (_, step) => {
    // The power crowds the points near the pillar, where the curve is strongest: half of the steps
    // cover only about 0.33 of the way.
    const part = (step / steps) ** 1.6;
    // Round at the pillar, then straight up to a point in the middle.
    const round = Math.sqrt(1 - (1 - Math.min(1, part * 1.5)) ** 2);
    return new Vector3(top * (1 - part), pillarHeight + rise * (0.6 * round + 0.4 * part), 0);
  });
  const points = [
    new Vector3(halfWidth - 0.05, 0.4, 0.35),
    new Vector3(top - 0.05, pillarHeight, 0.35),
    ...arch,
  ];
  const bars: BufferGeometry[] = [];
  for (const side of [-1, 1]) {
    const mirrored = points.map(({ x, y, z }) => new Vector3(x * side, y, z));
    for (const [index, to] of mirrored.entries()) {
      const from = mirrored[index - 1];
      // Index 0 has no predecessor, and index 2 would join the strip to the arch, which lies at
      // another depth. Adding a point before the arch shifts this number.
      if (from && index !== 2) bars.push(bar(from, to, 0.13));
    }
  }
  return mergeGeometries(bars);
}

function createPillars(halfWidth: number): BufferGeometry {
  // Raised by half its height before the rotation, so that the pillar tilts around its foot and
  // not its centre.
  const pillars = [-1, 1].map((side) =>
    new BoxGeometry(0.9, pillarHeight, 0.6)
      .translate(0, pillarHeight / 2, 0)
      .rotateZ(side * tilt)
      .translate(side * (halfWidth + 0.45), 0, 0),
  );
  return mergeGeometries(pillars);
}

function createGates(halfWidth: number) {
  const lights = new InstancedMesh(
    createLights(halfWidth),
    new MeshBasicMaterial({ blending: AdditiveBlending, transparent: true, toneMapped: false }),
    gateCount,
  );
  const pillars = new InstancedMesh(
    createPillars(halfWidth),
    new MeshStandardMaterial({ color: '#232a55', roughness: 0.6 }),
    gateCount,
  );
  for (let gate = 0; gate < gateCount; gate += 1) {
    const place = new Matrix4().makeTranslation(0, 0, 6 - spacing * gate);
    for (const mesh of [lights, pillars]) mesh.setMatrixAt(gate, place);
    lights.setColorAt(gate, new Color(colors[gate % colors.length]));
  }
  const reflection = new InstancedMesh(lights.geometry, lights.material, gateCount);
  // Shares the matrices and colours with the lights, as it does geometry and material; a change to
  // one shows in both.
  reflection.instanceMatrix = lights.instanceMatrix;
  reflection.instanceColor = lights.instanceColor;
  for (const mesh of [lights, pillars, reflection]) mesh.frustumCulled = false;
  return { lights, pillars, reflection };
}

interface GatesProps {
  run: LiveRun;
  clock: CourseClock;
  /** From the middle of the road to a pillar. */
  halfWidth: number;
}

/** Gates of light over the road, which show how fast the runners are. */
export function Gates({ run, clock, halfWidth }: GatesProps) {
  const group = useRef<Group>(null);
  const { lights, pillars, reflection } = useMemo(() => createGates(halfWidth), [halfWidth]);
  useEffect(
    () => () => {
      // The reflection is left out because its geometry and material belong to the lights.
      for (const mesh of [lights, pillars]) {
        mesh.dispose();
        mesh.geometry.dispose();
        mesh.material.dispose();
      }
    },
    [lights, pillars],
  );

  useFrame(() => {
    // After two gates the colours repeat.
    const distance = runnerDistance(clock.now() - run.data.startsAt);
    // Wraps at 9 * 2 = 18: at a distance of 20 the row stands at 2, where each gate has taken the
    // place of one of its own colour. Wrapping after 9 would make the colours flicker.
    if (group.current) group.current.position.z = distance % (spacing * colors.length);
  }, frameOrder.scene);

  return (
    <group ref={group}>
      <primitive object={lights} />
      <primitive object={pillars} />
      <group scale-y={-1}>
        <primitive object={reflection} />
      </group>
    </group>
  );
}
