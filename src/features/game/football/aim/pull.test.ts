/*
 * Checks the arithmetic of pulls and of the pitch view without a browser page: points go into pure
 * functions, and angles, lengths and positions are compared. The pull tests share one view and one
 * untouched pull, from which each derives its own.
 */
import { describe, expect, it } from 'vitest';
import { footballMaxPull, footballPitchHeight, footballPitchWidth } from '#rules/football/pitch.ts';
import { clampFocus, createPitchView, toCanvas, toPitch } from '../pitchView.ts';
import { addSteering, minimumPull, movePull, type Pull, pullPower, startPull, steerPull } from './pull.ts';

const view = createPitchView(780, 1688, 2);
const start = { x: 400, y: 900 };
const from = (pull: Pull, dx: number, dy: number) =>
  movePull(view, pull, { x: start.x + dx, y: start.y + dy });
const taken = startPull(3, 1, true, start);
/**
 * Adding 720 keeps the remainder positive: -90 becomes 630 and then 270.
 */
const degrees = ({ aimAngle }: Pull) => (Math.round((aimAngle * 180) / Math.PI) + 720) % 360;

describe('a pull', () => {
  it.each([
    ['down', 0, 100, 270],
    ['right', 100, 0, 180],
    ['up and left', -100, -100, 45],
  ])('%s aims the other way', (_, dx, dy, expected) => {
    expect(degrees(from(taken, dx, dy))).toBe(expected);
  });

  it('has full power at its longest and loses it as soon as the finger returns', () => {
    const longest = footballMaxPull * view.scale;
    // The finger goes three times too far; coming back to half the longest pull gives half the
    // power at once.
    const far = from(taken, 0, 3 * longest);
    expect(pullPower(view, far.length)).toBe(1);
    expect(pullPower(view, from(far, 0, longest / 2).length)).toBeCloseTo(0.5);
    expect(from(taken, 0, 32).length).toBe(minimumPull(view));
  });

  it('is turned and stretched by a second finger, while the first one only changes the power', () => {
    const pulled = from(taken, 0, 100);
    const held = addSteering(view, pulled, 2, { x: start.x + 100, y: start.y });
    // Seen from the start, the second finger goes from 100 to the right to 120 below: a quarter
    // turn, so 270 degrees become 0, and the length grows from 100 to 120.
    const turned = steerPull(view, held, { x: start.x, y: start.y + 120 });
    expect(degrees(turned)).toBe(0);
    expect(turned.length).toBeCloseTo(120);
    // The first finger is now 60 from the start instead of 100, and the length falls by the same
    // 40.
    const further = from(turned, 60, 0);
    expect(degrees(further)).toBe(0);
    expect(further.length).toBeCloseTo(80);
    // Alone again, the first finger turns the aim from where it stands: a quarter turn leads from
    // 0 to 90, not to the 270 of a new pull.
    const released = from({ ...further, steering: null }, 0, 60);
    expect(degrees(released)).toBe(90);
  });
});

it('turns the pitch for "away" but not its picture', () => {
  const turned = createPitchView(780, 1688, 2, true);
  expect(turned.picture).toEqual(view.picture);
  const corner = toCanvas(turned, { x: 0, y: 0 });
  expect(corner).toEqual(toCanvas(view, { x: footballPitchWidth, y: footballPitchHeight }));
  const point = toPitch(turned, corner);
  expect(point.x).toBeCloseTo(0);
  expect(point.y).toBeCloseTo(0);
});

it('never shows anything beside the picture when it moves closer', () => {
  const wide = createPitchView(800, 600, 1);
  // Half the visible width is 800 / 2 / 1.25 = 320, so the focus cannot come nearer to the left
  // edge.
  expect(clampFocus(wide, { x: 0, y: 300 }, 1.25)).toEqual({ x: 320, y: 300 });
  const tall = createPitchView(400, 1200, 1);
  expect(clampFocus(tall, { x: 400, y: 0 }, 1)).toEqual({ x: 200, y: 600 });
});
