// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { getBufferedPercent } from './bufferedPercent.ts';
import { createChatMediaClaim } from './chatMediaClaims.ts';
import { type ChatMediaRequest, chatMediaPlayerStore } from './chatMediaPlayer.ts';

const holds: boolean[] = [];
// Records the holds in order, so the tests can see that each true is followed by one false.
vi.mock('./backgroundMusic.ts', () => ({ holdBackgroundMusic: (on: boolean) => holds.push(on) }));

const player = () => chatMediaPlayerStore.getState();
const note: ChatMediaRequest = { url: 'https://play.example/note.ogg', kind: 'voice', duration: 12 };

beforeEach(() => {
  // The mocked methods fire no media events and leave `paused` true, so the state changes seen
  // here come from the store's own methods and the resolved play promise.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue();
  // The player is shared by all tests. Dismissing it may itself record a release, so the list is
  // emptied afterwards.
  player().dismiss();
  holds.length = 0;
});

describe('the chat player', () => {
  it('plays, seeks within the message and goes back to nothing', async () => {
    player().play({ ...note, startTime: 3 });
    expect(player()).toMatchObject({ url: note.url, isLoading: true, isPlaying: false, currentTime: 3 });
    await vi.waitFor(() => expect(player()).toMatchObject({ isLoading: false, isPlaying: true }));
    player().seek(99);
    expect(player().currentTime).toBe(12);
    player().dismiss();
    expect(player()).toMatchObject({ url: null, kind: null, isPlaying: false, currentTime: 0, duration: 0 });
    // Seeking asks for the focus again because the element still counts as paused, yet the music
    // is held only once.
    expect(holds).toEqual([true, false]);
  });

  it('and a chat video take turns', () => {
    const stopVideo = vi.fn();
    const video = createChatMediaClaim(stopVideo);
    video.claim();
    player().play(note);
    expect(stopVideo).toHaveBeenCalledOnce();
    video.claim();
    expect(player()).toMatchObject({ url: null, isPlaying: false, isLoading: false });
    expect(holds).toEqual([true, false]);
    video.dispose();
    player().play(note);
    expect(stopVideo).toHaveBeenCalledOnce();
  });
});

const ranges = (...ends: number[]): TimeRanges => ({
  length: ends.length,
  start: () => 0,
  end: (index) => ends[index] ?? 0,
});

// The furthest range end counts: 15 of 20 seconds is 75, and 25 of 20 is cut to 100. Without
// ranges or a finite duration, `readyState` decides.
it.each([
  [20, [5, 15], 1, 75],
  [20, [25], 4, 100],
  [20, [], 3, 75],
  [Number.POSITIVE_INFINITY, [5], 1, 20],
  [Number.NaN, [], 0, 0],
])('of %d seconds, loaded to %j, in state %d: %d percent', (duration, ends, readyState, percent) => {
  expect(getBufferedPercent({ duration, buffered: ranges(...ends), readyState })).toBe(percent);
});
