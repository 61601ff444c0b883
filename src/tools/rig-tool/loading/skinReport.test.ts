/*
 * Checks how a skin is counted and judged, how bones are found, and how weights are taken off the
 * display orientation bone. The models are built in memory, and `show` runs the steps in the order
 * the report needs: read the bones, set the meshes, compute, store, describe. The code under test
 * shares `viewerState`, so its bones, meshes and label are set anew before each test.
 */
import { Bone, BufferAttribute, BufferGeometry, Group, Mesh, Skeleton, SkinnedMesh } from 'three';
import { beforeEach, expect, test } from 'vitest';
import { removeDisplayOrientationWeights } from '../skinning/displayOrientation.ts';
import { viewerState } from '../state.ts';
import { discoverBones } from './discoverBones.ts';
import { readBones } from './readBones.ts';
import { buildSampleCharacter } from './sampleCharacter.ts';
import { computeSkinReport, describeInfluence, describeModel } from './skinReport.ts';

beforeEach(() => {
  viewerState.boneInfo.clear();
  viewerState.bones = [];
  viewerState.meshes = [];
  // The label contains markup so that a test can see it escaped.
  viewerState.modelMeta = { label: 'a <b> model', animCount: 0 };
});

type Influence = readonly [bone: number, weight: number];

/** One vertex for each row. */
function weightedMesh(bones: Bone[], rows: readonly Influence[][]): SkinnedMesh {
  // Each vertex has four slots. Missing ones get bone 0 with weight 0, so the row `[[2, 1]]`
  // becomes bones 2, 0, 0, 0 with weights 1, 0, 0, 0.
  const slots = rows.map((row) => [0, 1, 2, 3].map((slot): Influence => row[slot] ?? [0, 0]));
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(rows.length * 3), 3));
  const indices = new Uint16Array(slots.flatMap((row) => row.map(([bone]) => bone)));
  const weights = new Float32Array(slots.flatMap((row) => row.map(([, weight]) => weight)));
  geometry.setAttribute('skinIndex', new BufferAttribute(indices, 4));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4));
  const mesh = new SkinnedMesh(geometry);
  // The skeleton takes its inverse matrices from the bones' present world matrices, so a test that
  // places its bones must update them before it calls this helper.
  mesh.bind(new Skeleton(bones));
  return mesh;
}

function chain(names: readonly string[]): Bone[] {
  const bones = names.map((name) => Object.assign(new Bone(), { name }));
  // The first bone has no predecessor, so it stays without a parent and the caller can add it to a
  // root.
  for (const [i, bone] of bones.entries()) bones[i - 1]?.add(bone);
  return bones;
}

function show(root: Group, meshes: Mesh[]) {
  readBones(root);
  viewerState.meshes = meshes;
  const report = computeSkinReport();
  // `describeInfluence` reads the report from the state and not from an argument, so it has to be
  // stored here.
  viewerState.skinReport = report;
  return { ...report, ...describeModel(report) };
}

test('a skin that moves too few bones is reported', () => {
  // Ten bones need max(2, ceil(3)) = 3 influenced ones, so 3 pass and 2 do not; twenty need 6, so
  // 5 are too few. A single influenced bone is an error of its own. In a rig of one bone the limit
  // is capped at 1, so automatic skinning is not asked for.
  const cases: [bones: number, influenced: number, tone: string, needsAutoSkin: boolean][] = [
    [10, 3, 'ok', false],
    [10, 2, 'warn', true],
    [20, 5, 'warn', true],
    [10, 1, 'err', true],
    [1, 1, 'err', false],
    [4, 0, 'warn', true],
  ];
  for (const [count, influenced, tone, needsAutoSkin] of cases) {
    const bones = chain(Array.from({ length: count }, (_, i) => `part ${i}`));
    // There is at least one vertex even when no bone should count; its weight of 0.005 then lies
    // below the noticeable limit.
    const rows = Array.from({ length: Math.max(influenced, 1) }, (_, i): Influence[] => [
      [i, influenced > 0 ? 1 : 0.005],
    ]);
    const root = new Group().add(bones[0]!);
    viewerState.boneInfo.clear();
    const report = show(root, [weightedMesh(bones, rows)]);
    expect([count, influenced, report.tone, report.needsAutoSkin]).toEqual([
      count,
      influenced,
      tone,
      needsAutoSkin,
    ]);
  }
});

test('meshes that only hang under bones are named by their bones, once each', () => {
  const [head, hand] = chain(['Head', '<L Hand>']);
  const meshes = [hand, head, hand].map((bone) => {
    const mesh = new Mesh(
      new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(3), 3)),
    );
    bone!.add(mesh);
    return mesh;
  });
  const { tone, markup } = show(new Group().add(head!), meshes);
  expect(tone).toBe('warn');
  // Two meshes hang under the hand and one under the head, yet the hand is named once, and first
  // because its mesh came first.
  expect(markup).toContain('&lt;L Hand&gt;</code>، <code dir="ltr">Head</code>');
  expect(markup).toContain('a &lt;b&gt; model');
  expect(describeInfluence(head!)).toBe('مش اسکین نشده است.');
});

test('the sample character has 27 known bones, the same on both sides, and no skin', () => {
  const { scene } = buildSampleCharacter();
  // The comparison below reads world matrices, which stay at identity until they are updated.
  scene.updateMatrixWorld(true);
  const body = scene.getObjectByName('SampleBody') as Mesh;
  const report = show(scene, [body]);
  // Nine trunk bones and nine for each side make 27.
  expect(report.markup).toContain('27/27');
  expect(report.needsAutoSkin).toBe(true);
  for (const bone of viewerState.bones) {
    // Bones without a separate `L ` in their names, those of the right side included, find
    // themselves and are skipped.
    const partner = scene.getObjectByName(bone.name.replace(/\bL /, 'R '))!;
    if (partner === bone) continue;
    // Matrix elements are stored by column, so 12 to 14 hold the world position.
    const [left, right] = [bone, partner].map(({ matrixWorld }) => matrixWorld.elements.slice(12, 15));
    expect(right).toEqual([expect.closeTo(-left![0]!), expect.closeTo(left![1]!), expect.closeTo(left![2]!)]);
  }
});

test('nodes that are named like bones serve as bones where a file has none', () => {
  const root = new Group();
  const nodes = ['Pelvis', 'Spine', 'Jaw', 'helper'].map((name) => Object.assign(new Group(), { name }));
  for (const [i, node] of nodes.entries()) (nodes[i - 1] ?? root).add(node);
  // `Jaw` is expected to be left out while its child `helper` stays, so leaving out a node must
  // not cut off what hangs below it.
  expect(discoverBones(root).map(({ name }) => name)).toEqual(['Pelvis', 'Spine', 'helper']);
});

test('weights of the display orientation go to real bones', () => {
  const bones = chain(['Root', 'Ped_DisplayOrientation', 'Spine', 'Neck', 'Head']);
  // Each bone stands 1 above its parent, which puts Root at a height of 1 and Head at 5.
  for (const bone of bones) bone.position.y = 1;
  bones[0]!.updateMatrixWorld(true);
  const mesh = weightedMesh(bones, [
    [
      [1, 0.5],
      [2, 0.25],
      [3, 0.25],
    ],
    [[1, 1]],
    [[2, 1]],
  ]);
  // The second vertex lies at the head.
  mesh.geometry.getAttribute('position').setY(1, 5);
  const before = mesh.geometry;
  removeDisplayOrientationWeights(mesh);
  // Adds up the four slots, so the test does not depend on which slot a bone ends up in.
  const weightOf = (vertex: number, bone: number) =>
    [0, 1, 2, 3].reduce((sum, slot) => {
      const isBone = mesh.geometry.getAttribute('skinIndex').getComponent(vertex, slot) === bone;
      return isBone ? sum + mesh.geometry.getAttribute('skinWeight').getComponent(vertex, slot) : sum;
    }, 0);
  // The 0.5 of bone 1 is divided between Spine and Neck in equal parts, as both have 0.25: each
  // ends at 0.25 + 0.25 = 0.5.
  expect([weightOf(0, 1), weightOf(0, 2), weightOf(0, 3)]).toEqual([0, 0.5, 0.5]);
  // This vertex had no other bone to share with, so its whole weight goes to the bone at its
  // place.
  expect([weightOf(1, 1), weightOf(1, 4)]).toEqual([0, 1]);
  // The geometry from before the call must keep its weights, so the change may not be written into
  // it.
  expect(before.getAttribute('skinWeight').getX(0)).toBe(0.5);
});
