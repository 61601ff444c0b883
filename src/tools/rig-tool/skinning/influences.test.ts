import { expect, test } from 'vitest';
import { adjustVertexWeight } from '../weights/adjustVertexWeight.ts';
import { blendInfluence } from './influences.ts';

const [a, b, c, d, p] = [3, 5, 7, 8, 9];

test.each<
  [
    string,
    from: [number, number][],
    target: number,
    delta: number,
    fallback: number | null,
    to: [number, number][] | null,
  ]
>([
  [
    'the others make room',
    [
      [a, 0.6],
      [b, 0.3],
      [c, 0.1],
    ],
    b,
    0.2,
    p,
    [
      [b, 0.5],
      [a, 3 / 7],
      [c, 1 / 14],
    ],
  ],
  [
    'the fallback fills a gap',
    [[a, 1]],
    a,
    -0.05,
    p,
    [
      [a, 0.95],
      [p, 0.05],
    ],
  ],
  [
    'a bone without weight leaves',
    [
      [a, 0.05],
      [b, 0.95],
    ],
    a,
    -0.05,
    p,
    [[b, 1]],
  ],
  [
    'a full bone stays alone',
    [
      [a, 0.9],
      [b, 0.1],
    ],
    a,
    0.3,
    p,
    [[a, 1]],
  ],
  [
    'four others lose the lightest',
    [
      [a, 0.4],
      [b, 0.3],
      [c, 0.2],
      [d, 0.1],
    ],
    p,
    0.1,
    null,
    [
      [p, 0.1],
      [a, 0.4],
      [b, 0.3],
      [c, 0.2],
    ],
  ],
  [
    'slots of the same bone add up',
    [
      [a, 0.5],
      [a, 0.3],
      [b, 0.2],
    ],
    a,
    0.1,
    null,
    [
      [a, 0.9],
      [b, 0.1],
    ],
  ],
  ['no more than everything', [[a, 1]], a, 0.1, p, null],
  ['no less than nothing', [[a, 1]], b, -0.1, p, null],
  ['nobody takes the rest', [[a, 1]], a, -0.1, null, null],
  ['the bone cannot replace itself', [[a, 1]], a, -0.1, a, null],
])('changed weight: %s', (_name, from, target, delta, fallback, to) => {
  const fill = (slots: [number, number][]) => [
    ...slots,
    ...Array<[number, number]>(4 - slots.length).fill([0, 0]),
  ];
  const slots = fill(from);
  const adjusted = adjustVertexWeight(
    slots.map(([bone]) => bone),
    slots.map(([, weight]) => weight),
    target,
    delta,
    fallback,
  );
  if (!to) return expect(adjusted).toBeNull();
  const wanted = fill(to);
  expect(adjusted!.indices).toEqual(wanted.map(([bone]) => bone));
  for (const [place, [, weight]] of wanted.entries()) {
    expect(adjusted!.weights[place]).toBeCloseTo(weight);
  }
});

test('a bone takes its share of a vertex from all others', () => {
  const indices = [a, b, a, c];
  const weights = [0.4, 0.3, 0.2, 0.1];
  blendInfluence(indices, weights, p, 0.5);
  expect(indices).toEqual([p, a, b, c]);
  for (const [place, weight] of [0.5, 0.3, 0.15, 0.05].entries()) expect(weights[place]).toBeCloseTo(weight);
});
