// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clickForOtherFingers } from './otherFingers.ts';

let talking: AbortController;
const roll = vi.fn();
const die = document.createElement('button');
die.addEventListener('click', roll);

beforeEach(() => {
  talking = new AbortController();
  document.body.append(die);
  // The die is left of x = 100; the board beside it is no button.
  document.elementFromPoint = (x) => (x < 100 ? die : document.body);
  clickForOtherFingers(talking.signal);
  // The mock and the button are shared by all tests, so earlier clicks have to be forgotten.
  roll.mockClear();
});
// Ends the window listeners through their signal; otherwise those of earlier tests would click
// along in the next one.
afterEach(() => talking.abort());

/**
 * Both events carry the same pointer id, by which the release finds its press. By default the
 * finger is not the primary one.
 */
const touch = (type: string, clientX: number, isPrimary = false) =>
  die.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 2, isPrimary, clientX }));

it('clicks once for a finger that taps a button while another one talks', () => {
  touch('pointerdown', 50);
  // A move of 10 pixels, within the 15 that still count as a tap.
  touch('pointerup', 60);
  expect(roll).toHaveBeenCalledTimes(1);
});

it.each<[string, () => void]>([
  [
    'swipes across a large button',
    () => {
      touch('pointerdown', 20);
      // Still the same button, but 60 pixels away.
      touch('pointerup', 80);
    },
  ],
  [
    'slides off the button',
    () => {
      touch('pointerdown', 95);
      // Only 10 pixels, yet x = 105 is on the board, so another element is found.
      touch('pointerup', 105);
    },
  ],
  [
    'is taken for scrolling',
    () => {
      touch('pointerdown', 50);
      touch('pointercancel', 50);
      // The cancel has removed the press, so this release finds none.
      touch('pointerup', 50);
    },
  ],
  [
    'gets its click from the browser',
    () => {
      // A primary finger is not recorded at all.
      touch('pointerdown', 50, true);
      touch('pointerup', 50, true);
    },
  ],
  [
    'finds the button disabled',
    () => {
      die.disabled = true;
      touch('pointerdown', 50);
      touch('pointerup', 50);
      // Enabled again for the next test, as the button is shared.
      die.disabled = false;
    },
  ],
])('does nothing for a finger that %s', (_name, move) => {
  move();
  expect(roll).not.toHaveBeenCalled();
});
