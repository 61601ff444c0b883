// @vitest-environment jsdom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { io } from 'socket.io-client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ArenaControls } from './arenaControls.ts';
import { useArenaKeys } from './useArenaKeys.ts';

/**
 * Never connects; it merely holds the hook's disconnect listener, which a test calls by hand.
 */
const channel = io({ autoConnect: false });
let controls: ArenaControls;
let root: Root;

/**
 * Mounts the hook beside possible key targets: a plain button, a text field and a link in a
 * dialog.
 */
function Keys({ isActive, canJump }: { isActive: boolean; canJump: boolean }) {
  useArenaKeys(controls, channel, isActive, canJump);
  return (
    <div>
      <button type="button">menu</button>
      <textarea />
      <div role="dialog">
        <a href="/">more</a>
      </div>
    </div>
  );
}

const show = (isActive: boolean, canJump = false) =>
  act(() => root.render(<Keys isActive={isActive} canJump={canJump} />));

/** Returns whether the page took the key from the browser. */
function press(code: string, on = 'button', traits: KeyboardEventInit = {}): boolean {
  // It has to bubble to reach the hook's listener on the window, and to be cancelable for
  // preventDefault to have an effect.
  const event = new KeyboardEvent('keydown', { code, bubbles: true, cancelable: true, ...traits });
  // dispatchEvent returns false once a listener has called preventDefault, hence the negation.
  return !document.querySelector(on)?.dispatchEvent(event);
}

/** The direction in which the character runs while the camera looks along z. */
const run = () => {
  const { x, z } = controls.move({ renderedYaw: 0 });
  // Adding 0 turns -0 into 0, which toEqual would otherwise tell apart.
  return [Math.round(x * 100) / 100 + 0, Math.round(z * 100) / 100 + 0];
};

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  controls = new ArenaControls();
  const host = document.body.appendChild(document.createElement('div'));
  root = createRoot(host);
  show(true);
});
afterEach(() => {
  // Unmounting runs the hook's cleanup; otherwise its listeners on the window and the shared
  // channel would pile up from test to test.
  act(() => root.unmount());
  document.body.replaceChildren();
});

test('letters and arrows steer; opposite keys cancel out, and diagonals are no faster', () => {
  expect(press('KeyW')).toBe(true);
  expect(run()).toEqual([0, 1]);
  press('ArrowRight');
  // Looking along z, right is -x; both parts are 1 / √2, so the speed stays 1.
  expect(run()).toEqual([-0.71, 0.71]);
  press('ArrowDown');
  expect(run()).toEqual([-1, 0]);
  window.dispatchEvent(new KeyboardEvent('keyup', { code: 'ArrowRight' }));
  // Up and down are still held and cancel each other out.
  expect(run()).toEqual([0, 0]);
});

test('keys that are meant for something else move nobody', () => {
  expect(press('KeyW', 'textarea')).toBe(false);
  expect(press('ArrowUp', '[role=dialog] a')).toBe(false);
  expect(press('KeyA', 'button', { ctrlKey: true })).toBe(false);
  expect(press('KeyQ')).toBe(false);
  // Jumping is off by default here, so the browser keeps the space bar.
  expect(press('Space')).toBe(false);
  expect([...run(), controls.takeJump()]).toEqual([0, 0, false]);
});

test('a held space bar jumps once', () => {
  show(true, true);
  expect(press('Space')).toBe(true);
  expect(controls.takeJump()).toBe(true);
  // The repeated key is still kept from the browser, but requests no further jump.
  expect(press('Space', 'button', { repeat: true })).toBe(true);
  expect(controls.takeJump()).toBe(false);
});

test.each<[string, () => unknown]>([
  ['the window loses the focus', () => window.dispatchEvent(new Event('blur'))],
  ['the page is hidden', () => document.dispatchEvent(new Event('visibilitychange'))],
  ['the line breaks', () => channel.listeners('disconnect')[0]?.('transport close')],
  ['a panel covers the board', () => show(false)],
])('nobody runs on when %s', (_, happen) => {
  press('KeyW');
  // Key, stick and jump are all set, so that a release which forgets one of them fails.
  controls.stick = { x: 1, y: 0 };
  controls.requestJump();
  happen();
  expect([...run(), controls.takeJump()]).toEqual([0, 0, false]);
});
