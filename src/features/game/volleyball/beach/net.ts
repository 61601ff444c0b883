/*
 * Builds the painted ground lines and the net around the middle of the court: x runs along the
 * court, z across it, and the net stands at x 0. Both functions send their shapes through paint
 * and then merge, so each returns one geometry with its colours in the vertices.
 */
import { BoxGeometry, CylinderGeometry, Matrix4, SphereGeometry } from 'three';
import { courtHalfLength, courtHalfWidth, netBottom, volleyballBody } from '#rules/volleyball/court.ts';
import { merge, paint } from './paint.ts';

const { netHeight } = volleyballBody;
const postPlace = 4.1;
const postHeight = 2.6;

const box = (
  size: [width: number, height: number, depth: number],
  at: [x: number, y: number, z: number],
  color: string,
) => paint(new BoxGeometry(...size), color, new Matrix4().makeTranslation(...at), false);

/** Boundary lines, each half in its team's colour. */
export function createLines(colors: readonly [red: string, blue: string]) {
  const width = 0.11;
  return merge(
    colors.flatMap((color, side) => {
      // The first colour gets the half at negative x. The side lines of both halves meet at x 0,
      // and the extra width of the end line fills the corners.
      const forward = side === 0 ? -1 : 1;
      const middle = (forward * courtHalfLength) / 2;
      return [
        box([width, 0.02, courtHalfWidth * 2 + width], [forward * courtHalfLength, 0, 0], color),
        box([courtHalfLength, 0.02, width], [middle, 0, courtHalfWidth], color),
        box([courtHalfLength, 0.02, width], [middle, 0, -courtHalfWidth], color),
      ];
    }),
  );
}

export function createNet() {
  const strands = [];
  const height = netHeight - netBottom;
  const middle = (netHeight + netBottom) / 2;
  for (let z = -courtHalfWidth; z <= courtHalfWidth; z += 0.25) {
    strands.push(box([0.02, height, 0.02], [0, middle, z], '#2d3b55'));
  }
  // The 0.01 of slack keeps a strand that lands on netHeight itself when the added steps round
  // slightly above it.
  for (let y = netBottom; y < netHeight + 0.01; y += 0.25) {
    strands.push(box([0.02, 0.02, courtHalfWidth * 2], [0, y, 0], '#2d3b55'));
  }
  const bands = [
    box([0.05, 0.11, postPlace * 2], [0, netHeight, 0], '#fffdf5'),
    box([0.04, 0.06, postPlace * 2], [0, netBottom, 0], '#ffcf4d'),
  ];
  // A cylinder is centred on its origin, so half its height as y puts its foot on the ground: 2.6
  // / 2 = 1.3.
  const posts = [-postPlace, postPlace].flatMap((z) => [
    paint(
      new CylinderGeometry(0.08, 0.08, postHeight, 12),
      '#fdf6e8',
      new Matrix4().makeTranslation(0, postHeight / 2, z),
    ),
    paint(new CylinderGeometry(0.17, 0.17, 1.5, 14), '#ffb02e', new Matrix4().makeTranslation(0, 0.75, z)),
    paint(new SphereGeometry(0.12, 12, 8), '#ffb02e', new Matrix4().makeTranslation(0, postHeight, z)),
  ]);
  return merge([...strands, ...bands, ...posts]);
}
