// @vitest-environment jsdom
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { chatMediaPlayerStore } from '#core/audio/chatMediaPlayer.ts';
import { ChatVideoPlayer } from './ChatVideoPlayer.tsx';
import { VoiceNotePlayer } from './VoiceNotePlayer.tsx';

/**
 * Holds on the background music that are still open. The mock adds one for each `true` and takes
 * one off for any other call, so a forgotten or doubled release shows up as a number other than
 * zero.
 */
let musicHolds = 0;
vi.mock('#core/audio/backgroundMusic.ts', () => ({
  holdBackgroundMusic: (on: boolean) => {
    musicHolds += on ? 1 : -1;
  },
}));

let root: Root;

/**
 * Renders two notes and, unless `video` is falsy, a video. Calling it again updates the same root,
 * so an omitted video is unmounted.
 */
const show = (video = 'clip.webm') =>
  act(() =>
    root.render(
      <>
        <VoiceNotePlayer url="first.ogg" durationSec={10} isMine />
        <VoiceNotePlayer url="second.ogg" durationSec={20} isMine />
        {video && <ChatVideoPlayer url={video} />}
      </>,
    ),
  );

/** The label of each note's button and where the note is, in seconds. */
const notes = () =>
  [...document.querySelectorAll('button')].map((button) => [
    button.getAttribute('aria-label'),
    Number(button.parentElement?.querySelector('[role=slider]')?.getAttribute('aria-valuenow')),
  ]);

/** Sends the element's event, and waits for what `play` has promised. */
const send = (element: Element | null | undefined, event: Event) =>
  act(async () => {
    element?.dispatchEvent(event);
  });
const tap = (index: number) =>
  send(document.querySelectorAll('button')[index], new MouseEvent('click', { bubbles: true }));
const video = () => document.querySelector('video');

/** Presses at the given part of the note's bar. */
function seek(index: number, part: number) {
  // jsdom has no layout, so the bar is given a box from x = 100 to x = 300. A `part` of 0.25
  // presses at 150; a `part` of 2 presses at 500, beyond the right end.
  const bar = document.querySelectorAll('[role=slider]')[index];
  vi.spyOn(bar as Element, 'getBoundingClientRect').mockReturnValue(new DOMRect(100, 0, 200, 20));
  return send(bar, new PointerEvent('pointerdown', { bubbles: true, clientX: 100 + part * 200 }));
}

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  // jsdom does not implement pointer capture, and a press handler calling it would throw.
  Object.assign(HTMLElement.prototype, { setPointerCapture: () => {} });
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(function (this: HTMLMediaElement) {
    this.dispatchEvent(new Event('pause'));
  });
  root = createRoot(document.body.appendChild(document.createElement('div')));
  show();
});
afterEach(() => {
  act(() => {
    // The store outlives each test, so the player is dismissed before the count of holds is
    // checked.
    chatMediaPlayerStore.getState().dismiss();
    root.unmount();
  });
  expect(musicHolds).toBe(0);
  document.body.replaceChildren();
});

test('one note plays at a time, and the other is back at its start', async () => {
  await tap(0);
  // Nothing really plays in jsdom, so the position is moved by hand.
  await act(async () => chatMediaPlayerStore.getState().seek(4));
  expect(notes()).toEqual([
    ['توقف', 4],
    ['پخش', 0],
  ]);
  await tap(1);
  expect(notes()).toEqual([
    ['پخش', 0],
    ['توقف', 0],
  ]);
  await tap(1);
  expect(notes()).toEqual([
    ['پخش', 0],
    ['پخش', 0],
  ]);
});

test('a press on the bar of a silent note plays it from there', async () => {
  await seek(1, 0.25);
  expect(notes()).toEqual([
    ['پخش', 0],
    ['توقف', 5],
  ]);
  // The note is now the current one, so this press takes the `seek` branch instead of starting
  // playback. Twice the 20 seconds is held to 20.
  await seek(1, 2);
  expect(notes()[1]).toEqual(['توقف', 20]);
});

test('a video and a note stop each other', async () => {
  await tap(0);
  await send(video(), new Event('play'));
  expect(notes()[0]).toEqual(['پخش', 0]);
  // One, not two: the note has released its hold and the video has its own.
  expect(musicHolds).toBe(1);

  const stop = vi.fn();
  video()?.addEventListener('pause', stop);
  await tap(0);
  expect(stop).toHaveBeenCalledOnce();
  expect(musicHolds).toBe(1);
});

// Functions, because the video element exists only after `beforeEach` has rendered it.
test.each<[string, () => unknown]>([
  ['ends', () => send(video(), new Event('ended'))],
  ['fails', () => send(video(), new Event('error'))],
  ['is scrolled away', () => show('')],
])('the music is back after a video %s', async (_, happen) => {
  await send(video(), new Event('play'));
  // `play` and `playing` together must still count as a single hold.
  await send(video(), new Event('playing'));
  expect(musicHolds).toBe(1);
  await happen();
  expect(musicHolds).toBe(0);
});

test('a broken video gives way to a picture, until another is shown', async () => {
  await send(video(), new Event('error'));
  expect(video()).toBeNull();
  expect(document.querySelector('img')?.alt).toBe('این ویدیو حذف شده است');
  show('other.webm');
  expect(video()).not.toBeNull();
});
