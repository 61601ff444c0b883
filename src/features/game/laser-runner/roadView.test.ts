/*
 * Checks where the road view places points across the road, first on a narrow screen and then on a
 * wide one.
 */
import { expect, test } from 'vitest';
import { trackWidth } from '#rules/laser-runner/course.ts';
import { RoadView } from './roadView.ts';

test('a phone shows the runners on both sides, and the watched track in its real width', () => {
  const view = new RoadView();
  const halfWidth = 4.2;
  view.fit(halfWidth);
  // The first call takes the centre over undamped, so the short time of 0.02 has no effect here.
  view.follow(trackWidth, 0.02);
  expect([-2, 0, 2].map((x) => view.placeOf(trackWidth + x) - trackWidth)).toEqual([-2, 0, 2]);
  for (const rival of [0, 2 * trackWidth]) {
    expect(Math.abs(view.placeOf(rival) - trackWidth)).toBeLessThan(halfWidth - 0.5);
  }
});

test('a wide screen shows the road as it is', () => {
  const view = new RoadView();
  view.fit(2 * trackWidth);
  view.follow(0, 0.02);
  expect(view.placeOf(1.5 * trackWidth)).toBe(1.5 * trackWidth);
});
