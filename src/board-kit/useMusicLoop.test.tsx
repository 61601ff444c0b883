// @vitest-environment jsdom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { useMusicLoop } from './useMusicLoop.ts';

const started: number[] = [];
let seconds = 0;
vi.mock('#core/audio/gameAudio.ts', () => ({
  preloadGameAudioUrls: async () => {},
  unlockGameAudioPlayback: async () => {},
  playCachedGameAudio: (_url: string, _volume: number, _loop: boolean, from: number) => {
    started.push(from);
    const startedAt = seconds - from;
    return { element: null, stop: () => {}, setVolume: () => {}, position: () => seconds - startedAt };
  },
}));

function Board() {
  useMusicLoop('music.mp3', 1, true);
  return null;
}

it('goes on where it was when the player comes back to the page', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const hide = (isHidden: boolean) => {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const root = createRoot(document.createElement('div'));
  await act(async () => root.render(<Board />));
  for (const heard of [20, 5]) {
    seconds += heard;
    hide(true);
    hide(true);
    seconds += 100;
    hide(false);
  }
  expect(started).toEqual([0, 20, 25]);
  await act(async () => root.unmount());
});
