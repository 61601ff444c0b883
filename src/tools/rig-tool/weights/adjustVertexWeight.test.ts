/*
 * Checks how a change to one bone's weight is spread over the four slots of a vertex. The first
 * table compares whole results, including the order of the slots and the fallback bone 9; the
 * second holds changes that must give null.
 */
import { expect, test } from 'vitest';
import { adjustVertexWeight } from './adjustVertexWeight.ts';

/** Reads "3: 0.6, 5: 0.4", weights by bone, into the four slots of a vertex. */
function slotsOf(text: string) {
  const slots = text.split(', ').map((slot) => slot.split(': ').map(Number));
  while (slots.length < 4) slots.push([0, 0]);
  return { indices: slots.map(([bone]) => bone!), weights: slots.map(([, weight]) => weight!) };
}

// In the first case bone 5 rises to 0.5, and the other 0.5 is shared in proportion to 0.6 and 0.1:
// 0.6 / 0.7 × 0.5 = 0.4286 and 0.1 / 0.7 × 0.5 = 0.0714.
test.each([
  {
    name: 'the others make room',
    from: '3: 0.6, 5: 0.3, 7: 0.1',
    bone: 5,
    by: 0.2,
    to: '5: 0.5, 3: 0.4286, 7: 0.0714',
  },
  { name: 'the fallback fills a gap', from: '3: 1', bone: 3, by: -0.05, to: '3: 0.95, 9: 0.05' },
  { name: 'a bone without weight leaves', from: '3: 0.05, 5: 0.95', bone: 3, by: -0.05, to: '5: 1' },
  { name: 'a full bone stays alone', from: '3: 0.9, 5: 0.1', bone: 3, by: 0.3, to: '3: 1' },
  {
    name: 'four others lose the lightest',
    from: '3: 0.4, 5: 0.3, 7: 0.2, 8: 0.1',
    bone: 4,
    by: 0.1,
    to: '4: 0.1, 3: 0.4, 5: 0.3, 7: 0.2',
  },
  {
    name: 'slots of the same bone add up',
    from: '3: 0.5, 3: 0.3, 5: 0.2',
    bone: 3,
    by: 0.1,
    to: '3: 0.9, 5: 0.1',
  },
])('$name', ({ from, bone, by, to }) => {
  const { indices, weights } = slotsOf(from);
  const adjusted = adjustVertexWeight(indices, weights, bone, by, 9);
  const wanted = slotsOf(to);
  expect(adjusted?.indices).toEqual(wanted.indices);
  // Four digits allow for the rounded numbers in the table. The indices are compared exactly, so
  // the order of the bones counts.
  expect(adjusted?.weights).toEqual(wanted.weights.map((weight) => expect.closeTo(weight, 4)));
});

test.each([
  { name: 'more than everything', bone: 3, by: 0.1, fallback: 9 },
  { name: 'less than nothing', bone: 5, by: -0.1, fallback: 9 },
  { name: 'a rest that nobody takes', bone: 3, by: -0.1, fallback: null },
  { name: 'a bone that would replace itself', bone: 3, by: -0.1, fallback: 3 },
])('nothing changes for $name', ({ bone, by, fallback }) => {
  // Bone 3 holds everything here, so raising it, or lowering bone 5 from 0, is clamped to no
  // change.
  const { indices, weights } = slotsOf('3: 1');
  expect(adjustVertexWeight(indices, weights, bone, by, fallback)).toBeNull();
});
