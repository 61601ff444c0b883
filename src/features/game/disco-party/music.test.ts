// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest';

/** Like the browser's: an element can be wired into one context only. */
class Context {
  /**
   * Static, so an element wired by one fake context is refused by the next one as well; otherwise
   * reusing the old element after a closed context would go unnoticed.
   */
  static readonly wired = new WeakSet<object>();
  state = 'running';
  destination = {};
  #node = () => {
    // `connect` hands back its argument, because the music graph is built as one chain of
    // `connect` calls.
    const node = { gain: { value: 1 }, connect: (next: object) => next, disconnect: () => {} };
    return { ...node, getByteFrequencyData: () => {}, getByteTimeDomainData: () => {} };
  };
  createGain = this.#node;
  createAnalyser = this.#node;
  createMediaElementSource(element: object) {
    if (Context.wired.has(element)) throw new DOMException('Wired already', 'InvalidStateError');
    Context.wired.add(element);
    return this.#node();
  }
  resume = async () => {};
}

/**
 * The mocks below read `context` and `isLoaded` at call time, so a test can swap the context or
 * let the file arrive halfway.
 */
let context: Context;
let isLoaded: boolean;
let music: typeof import('./music.ts');
let settings: typeof import('#core/settings/store.ts').settingsStore;

beforeEach(async () => {
  // The music keeps its element, graph and flags in module variables; a fresh import gives each
  // test its own.
  vi.resetModules();
  context = new Context();
  isLoaded = true;
  vi.doMock('#core/audio/gameAudio.ts', () => ({
    ensureGameAudioContext: () => context,
    // Only a `data:` address counts as loaded; for the other one no element is created.
    getGameAudioPlaybackUrl: () => (isLoaded ? 'data:audio/mpeg;base64,' : '/media/music.mp3'),
    preloadGameAudioUrls: async () => {},
    unlockGameAudioPlayback: async () => {},
  }));
  // jsdom plays no media, so membership in this set stands for playing.
  const playing = new WeakSet<object>();
  const { prototype } = HTMLMediaElement;
  vi.spyOn(prototype, 'paused', 'get').mockImplementation(function (this: HTMLMediaElement) {
    return !playing.has(this);
  });
  vi.spyOn(prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    playing.add(this);
  });
  vi.spyOn(prototype, 'pause').mockImplementation(function (this: HTMLMediaElement) {
    playing.delete(this);
  });
  // `vi.doMock` is not hoisted and reaches only later imports, so this import has to follow it.
  music = await import('./music.ts');
  settings = (await import('#core/settings/store.ts')).settingsStore;
  settings.getState().setMusicVolume(50);
});

const isHeard = () => music.readDiscoMusicTime() !== null;

function hidePage(hidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

it('plays on after the system has closed the audio context', async () => {
  music.startDiscoMusic();
  await vi.waitFor(() => expect(isHeard()).toBe(true));
  context.state = 'closed';
  context = new Context();
  // The closed state makes this call drop the old element and wire a new one into the new context.
  music.refreshDiscoMusic();
  await vi.waitFor(() => expect(isHeard()).toBe(true));
});

it('starts when its file has arrived', async () => {
  isLoaded = false;
  music.startDiscoMusic();
  music.unlockDiscoPartyAudio();
  expect(isHeard()).toBe(false);
  isLoaded = true;
  music.refreshDiscoMusic();
  await vi.waitFor(() => expect(isHeard()).toBe(true));
});

it('rests while the page is hidden or the music is off, and ends with the match', async () => {
  music.startDiscoMusic();
  await vi.waitFor(() => expect(isHeard()).toBe(true));
  hidePage(true);
  expect(isHeard()).toBe(false);
  hidePage(false);
  await vi.waitFor(() => expect(isHeard()).toBe(true));
  settings.getState().setMusicVolume(0);
  music.refreshDiscoMusic();
  expect(isHeard()).toBe(false);
  settings.getState().setMusicVolume(50);
  music.refreshDiscoMusic();
  await vi.waitFor(() => expect(isHeard()).toBe(true));
  music.stopDiscoMusic(true);
  // Showing the page resumes music that is still requested; after the stop it has to stay silent.
  hidePage(true);
  hidePage(false);
  await Promise.resolve();
  expect(isHeard()).toBe(false);
});
