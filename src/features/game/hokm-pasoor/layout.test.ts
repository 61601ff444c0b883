/*
 * Checks the table geometry with plain numbers, without a canvas or Phaser. The first two tests
 * build a layout for several screen sizes, place a full hand of 13 open cards and measure the
 * rotated cards against the edges and the trick. The last one checks how seats turn with the
 * viewer.
 */
import { expect, test } from 'vitest';
import {
  type CardPose,
  createHokmLayout,
  myCardPose,
  openHandScale,
  playableRise,
  relativeHokmSeat,
  trickCardPose,
  trickCardSize,
} from './layout.ts';

test.each([
  [360, 640],
  [390, 844],
  [1170, 2532],
])('thirteen open cards fit on %i x %i and leave each other a strip of 18 px', (width, height) => {
  // 1170 pixels stand for 390 CSS pixels at 3 per pixel, so the strip must be 54 canvas pixels
  // wide there.
  const unit = width > 1000 ? 3 : 1;
  const layout = createHokmLayout(width, height, unit);
  const poses = Array.from({ length: 13 }, (_, index) => myCardPose(layout, true, index, 13));
  const [cardW, cardH] = [layout.myCardW * openHandScale, layout.myCardH * openHandScale];
  for (const [index, { angle, x, y }] of poses.entries()) {
    const turn = (angle * Math.PI) / 180;
    const next = poses[index + 1];
    if (next) expect(Math.hypot(next.x - x, next.y - y)).toBeGreaterThanOrEqual(18 * unit);
    // Half the width of the rotated card's bounding box. Cards left of the middle have negative
    // angles, hence the absolute sine.
    const halfWidth = (cardW * Math.cos(turn) + cardH * Math.abs(Math.sin(turn))) / 2;
    expect(x - halfWidth).toBeGreaterThanOrEqual(0);
    expect(x + halfWidth).toBeLessThanOrEqual(width);
  }
});

test.each([
  [360, 640],
  [390, 844],
  [768, 1024],
  [844, 390],
  [1180, 820],
  [1366, 768],
])('the trick is above the open hand on %i x %i', (width, height) => {
  const layout = createHokmLayout(width, height, 1);
  const trick = trickCardSize(layout);
  // Half the height of the rotated card's bounding box; at angle 0 it is half the card's height.
  const halfHeight = ({ angle }: CardPose, cardW: number, cardH: number) => {
    const turn = (Math.abs(angle) * Math.PI) / 180;
    return (cardH * Math.cos(turn) + cardW * Math.sin(turn)) / 2;
  };
  const trickBottoms = [0, 1, 2, 3].map((index) => {
    const pose = trickCardPose(layout, index, 4);
    return pose.y + halfHeight(pose, trick.width, trick.height);
  });
  const handTops = Array.from({ length: 13 }, (_, index) => {
    const pose = myCardPose(layout, true, index, 13);
    const size = halfHeight(pose, layout.myCardW * openHandScale, layout.myCardH * openHandScale);
    // Treats each card as playable and so raised, which is the tightest case.
    return pose.y - playableRise(layout) - size;
  });
  // y grows downward, so the highest point of the hand must still have a larger y than the lowest
  // point of the trick.
  expect(Math.min(...handTops)).toBeGreaterThan(Math.max(...trickBottoms));
});

test('the viewer sits at the bottom, the others follow in the order of turns', () => {
  const players = [0, 1, 2, 3].map((seatIndex) => ({
    id: `${seatIndex}`,
    userId: '',
    avatarUrl: null,
    team: 'red' as const,
    seatIndex,
    handCount: 0,
  }));
  const seatsOf = (viewer: string) => players.map((player) => relativeHokmSeat(player, players, viewer));
  // For viewer 2, seat 0 gives (0 - 2) mod 4 = 2, opposite, and seat 3 gives 1, next in turn. An
  // unknown id counts from seat 0.
  expect(seatsOf('2')).toEqual([2, 3, 0, 1]);
  expect(seatsOf('a spectator')).toEqual([0, 1, 2, 3]);
});
