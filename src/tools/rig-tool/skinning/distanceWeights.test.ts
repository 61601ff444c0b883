/*
 * Checks how vertices are shared out among bones by distance, on small built skeletons and on a
 * sample character. The bone list and the weights are both derived from the shared `viewerState`,
 * so a test must call `takeModel` before it asks for either. `weightsAt` binds a single vertex and
 * turns its slots into weights by bone name, which the expectations then compare.
 */
import { expect, test } from 'vitest';
import { buildSampleCharacter } from '../loading/sampleCharacter.ts';
import { viewerState } from '../state.ts';
import { createDistanceWeights, listSkinBones } from './distanceWeights.ts';
import { buildSkeleton, takeModel } from './rigForTests.ts';

type Point = [number, number, number];

/** Weights by bone on a point of the current model. */
function weightsAt(point: Point, normal?: Point, sharpness = 4): Record<string, number> {
  // The slots hold places in this very list, so the same list must serve for binding and for
  // looking up the names.
  const bones = listSkinBones();
  const bind = createDistanceWeights(bones, sharpness);
  const { indices, weights } = bind(Float32Array.from(point), normal ? Float32Array.from(normal) : null);
  // Unused slots have index 0 and weight 0; without the filter they would count as the first bone.
  const used = [...weights].flatMap((weight, slot) =>
    weight > 0 ? [[indices[slot]!, weight] as const] : [],
  );
  return Object.fromEntries(used.map(([index, weight]) => [bones[index]!.name, weight]));
}

test('a vertex is shared by the bones around it according to their distances', () => {
  takeModel(
    buildSkeleton(['spine', '', [0, 0, 0]], ['tail', 'spine', [1, 0, 0]], ['wing', 'spine', [0, -0.03, 0]]),
  );
  // 0.01 from the tail, 0.02 from the end of the spine, and far from the wing.
  const shared = weightsAt([1 + Math.sqrt(3) / 100, 0.01, 0]);
  // The names come in slot order, nearest first. The wing cannot appear: the tail is nearest, and
  // only its neighbours, here the spine, share the vertex.
  expect(Object.keys(shared)).toEqual(['tail', 'spine']);
  // The spine is twice as far, so its raw weight is (0.01 / 0.02) ** 4 = 0.0625 against 1 for the
  // tail, and the sum is 1.0625.
  expect(shared.tail).toBeCloseTo(1 / 1.0625, 4);
  // On the joint itself, both distances count as the least one.
  const touching = weightsAt([1, 0, 0]);
  // Without a least distance this would be 0 / 0; with it both raw weights are 1, and each bone
  // gets half.
  expect(touching.tail).toBeCloseTo(0.5);
  expect(touching.spine).toBeCloseTo(0.5);
});

/** The first of the allowed bones has the most weight. */
test.each<[part: string, point: Point, normal: Point, bones: string[]]>([
  ['the belly stays off the thighs', [0.1, 1.03, 0.11], [0, 0, 1], ['Spine', 'Spine1']],
  ['a flank stays off the arm above it', [0.2, 1.3, 0], [1, 0, 0], ['Bip01 L Clavicle', 'Spine1']],
  ['the middle of the chest stays off the arms', [0.1, 1.43, 0.1], [0, 0, 1], ['Bip01 L Clavicle', 'Spine1']],
  [
    'a sleeve moves with the arm',
    [-0.3, 1.38, 0],
    [0, -1, 0],
    ['R UpperArm', 'R ForeArm', 'Bip01 R Clavicle'],
  ],
  [
    'what lies before the elbow belongs to the upper arm',
    [0.4, 1.49, 0],
    [0, 1, 0],
    ['L UpperArm', 'L ForeArm'],
  ],
  ['the skull moves with the head only', [0.05, 1.75, 0], [1, 0, 0], ['Head']],
])('%s', (_part, point, normal, bones) => {
  takeModel(buildSampleCharacter().scene);
  const weights = weightsAt(point, normal);
  // Each bone with weight must be an allowed one, but an allowed bone may be absent.
  expect(bones).toEqual(expect.arrayContaining(Object.keys(weights)));
  expect(Object.values(weights).reduce((sum, weight) => sum + weight)).toBeCloseTo(1);
  const heaviest = Object.entries(weights).sort(([, a], [, b]) => b - a)[0]![0];
  expect(heaviest).toBe(bones[0]);
});

test('the hat on a large head moves with the head, not with the eyelids below it or the neck', () => {
  takeModel(
    buildSkeleton(
      ['spine', '', [0, 1, 0]],
      ['neck', 'spine', [0, 1.1, 0]],
      ['head', 'neck', [0, 1.2, 0]],
      ['l lid', 'head', [0.1, 1.4, 0.1]],
    ),
  );
  // The point is 0.2 above the head's joint. As the head is its nearest bone, the distance
  // sideways does not matter and the head's share is 1, which brings the other weights to 0.
  expect(weightsAt([0.35, 1.4, 0.1])).toEqual({ head: 1 });
});

test('root bones take vertices only in a skeleton of two', () => {
  const names = () => listSkinBones().map(({ name }) => name);
  takeModel(buildSkeleton(['root', '', [0, 0, 0]], ['pelvis', 'root', [0, 1, 0]]));
  expect(names()).toEqual(['root', 'pelvis']);
  takeModel(
    buildSkeleton(['root', '', [0, 0, 0]], ['pelvis', 'root', [0, 1, 0]], ['spine', 'pelvis', [0, 1.1, 0]]),
  );
  // With three bones the root-like ones are left out, and the pelvis counts as one of them.
  expect(names()).toEqual(['spine']);
  takeModel(buildSkeleton(['__Ped_Display_Orientation__', '', [0, 0, 0]]));
  // Shows that the empty list below comes from the filter and not from a model without bones.
  expect(viewerState.bones).toHaveLength(1);
  expect(names()).toEqual([]);
});
