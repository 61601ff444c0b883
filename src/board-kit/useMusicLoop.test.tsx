// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeEach, expect, it, vi } from 'vitest';
import { useMusicLoop } from './useMusicLoop.ts';

const started: number[] = [];
/**
 * The pretend clock, moved by hand; a sound's position is worked out from it.
 */
let seconds = 0;
/** Paused where the browser wants a touch first. */
let element: { paused: boolean } | null = null;
// Vitest moves this call above the imports. That works because the variables it uses are read only
// when a sound is played.
vi.mock('#core/audio/gameAudio.ts', () => ({
  preloadGameAudioUrls: async () => {},
  unlockGameAudioPlayback: async () => {},
  playCachedGameAudio: (_url: string, _volume: number, _loop: boolean, from: number) => {
    started.push(from);
    // Set back by `from`, so the position goes on from there: started at 20, it reads 25 five
    // seconds later.
    const startedAt = seconds - from;
    return { element, stop: () => {}, setVolume: () => {}, position: () => seconds - startedAt };
  },
}));

function Board() {
  useMusicLoop('music.mp3', 1, true);
  return null;
}

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  started.length = 0;
});

it('goes on where it was when the player comes back to the page', async () => {
  const hide = (isHidden: boolean) => {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Board />));
  for (const heard of [20, 5]) {
    seconds += heard;
    hide(true);
    // A second hidden event finds no loop and must keep the saved position. The 100 seconds spent
    // hidden must not count either.
    hide(true);
    seconds += 100;
    hide(false);
  }
  expect(started).toEqual([0, 20, 25]);
  await act(async () => root.unmount());
});

it('begins with the first touch where it could not before, and only once', async () => {
  const root = createRoot(document.createElement('div'));
  element = { paused: true };
  await act(async () => root.render(<Board />));
  // The first handle keeps its paused element, so the first touch restarts the music. The new
  // handle has none, so later touches only set the volume: two starts in all.
  element = null;
  for (let touch = 0; touch < 3; touch += 1) window.dispatchEvent(new Event('pointerup'));
  expect(started).toHaveLength(2);
  await act(async () => root.unmount());
});
