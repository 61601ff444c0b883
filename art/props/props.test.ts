import { join, resolve } from 'node:path';
import { Vector3 } from 'three';
import { expect, it } from 'vitest';
import { gunGripConfig } from '#board-kit/rig/gunGrip.ts';
import { tableArenaItemKinds } from '#rules/table-arena/state.ts';
import { readGlb } from '../character/glbFile.ts';

const models = resolve(import.meta.dirname, '../../src/features/game/table-arena/download/3d-models');

it('has a revolver whose muzzle and grip are where the game expects them', () => {
  const { document, rows, size } = readGlb(join(models, 'gun.glb'));
  const { attributes, indices } = document.meshes[0]!.primitives[0]!;
  const points = rows(attributes.POSITION!).map(([x, y, z]) => new Vector3(x, y, z));
  expect(size).toBeLessThan(400_000);
  expect(document.accessors[indices]!.count / 3).toBeLessThan(10_000);

  // The game scales the longest side to 0.28, and the points below hold only for a scale of 1.
  const extent = (axis: 'x' | 'y' | 'z') => {
    const places = points.map((point) => point[axis]);
    return Math.max(...places) - Math.min(...places);
  };
  expect(Math.max(extent('x'), extent('y'), extent('z'))).toBeCloseTo(0.28, 3);

  const barrel = new Vector3(0.516, 0, 0.857);
  const muzzle = new Vector3(0.1288, 0.0198, 0.136);
  const front = Math.max(...points.map((point) => point.dot(barrel)));
  expect(Math.abs(front - muzzle.dot(barrel))).toBeLessThan(0.003);
  const rim = points.filter((point) => point.dot(barrel) > front - 0.004);
  const middle = rim.reduce((sum, point) => sum.add(point), new Vector3()).divideScalar(rim.length);
  expect(middle.distanceTo(muzzle)).toBeLessThan(0.006);

  // A fist closes round the grip: it must be neither thin nor thick there.
  const grip = new Vector3(...gunGripConfig.grip);
  const distances = points.map((point) => point.distanceTo(grip));
  expect(Math.min(...distances)).toBeGreaterThan(0.012);
  expect(Math.min(...distances)).toBeLessThan(0.026);
});

it('has an item of every kind that stands on the table', () => {
  const { document, rows } = readGlb(join(models, 'items.glb'));
  expect(document.nodes.map(({ name }) => name).toSorted()).toEqual([...tableArenaItemKinds].toSorted());
  for (const { primitives } of document.meshes) {
    const points = rows(primitives[0]!.attributes.POSITION!);
    const heights = points.map(([, y = 0]) => y);
    expect(Math.abs(Math.min(...heights))).toBeLessThan(0.004);
    expect(Math.max(...heights)).toBeLessThan(0.095);
  }
});

it('has a table on which the hands of seated characters rest', () => {
  const { document, rows } = readGlb(join(models, 'table.glb'));
  const heights = document.meshes.flatMap(({ primitives }) =>
    rows(primitives[0]!.attributes.POSITION!).map(([, y = 0]) => y),
  );
  // The game lifts it by 0.044; the hands rest at 0.79.
  expect(Math.max(...heights) + 0.044).toBeCloseTo(0.79, 3);
});

const potatoModels = resolve(import.meta.dirname, '../../src/features/game/hot-potato/download/3d-models');

it('has a bomb whose glowing parts the game finds by name', () => {
  const { document } = readGlb(join(potatoModels, 'hot-potato-bomb.glb'));
  const glowing = document.nodes.filter((_, place) => 'emissiveFactor' in document.materials[place]!);
  expect(glowing.map(({ name }) => name).sort()).toEqual(['band', 'body', 'spark']);
});

it('has a court on which nothing stands in the way of players or of the camera that circles round them', () => {
  const { document, rows } = readGlb(join(potatoModels, 'arena.glb'));
  const points = rows(document.meshes[0]!.primitives[0]!.attributes.POSITION!);
  // The game draws the court 1 / 0.3 times as large: the players stand at 2.4, the camera at 7 and 4 above the ground.
  const highestWithin = (radius: number) =>
    Math.max(
      ...points.filter(([x = 0, , z = 0]) => Math.hypot(x, z) < 0.3 * radius).map(([, y = 0]) => y / 0.3),
    );
  expect(highestWithin(4)).toBeLessThan(0.05);
  expect(highestWithin(9)).toBeLessThan(1.5);
});
