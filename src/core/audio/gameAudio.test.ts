/*
 * Tests how sounds are fetched, cached and decoded, and how a sound passes from a media element to
 * its decoded buffer. Each test imports the module anew, with downloads answered from `served` and
 * recorded in `fetched`. The second group replaces the browser's elements and audio nodes with
 * fakes that note their volume in `heard`, and it ends decoding by hand, so a test can look at
 * what plays before and after that moment.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

const served = new Map<string, string>();
const fetched: string[] = [];
let audio: typeof import('./gameAudio.ts');

beforeEach(async () => {
  served.clear();
  fetched.length = 0;
  // The cached files, running loads and the audio context live in module variables, which would
  // otherwise pass from test to test.
  vi.resetModules();
  vi.doMock('#media/assetManager.ts', () => ({
    resolveAssetUrl: (url: string) => url,
    fetchMediaBytes: async (url: string) => {
      fetched.push(url);
      const text = served.get(url);
      if (text === undefined) throw new Error('Unknown media asset');
      return new TextEncoder().encode(text);
    },
  }));
  audio = await import('./gameAudio.ts');
});

describe('the sound cache', () => {
  it('fetches a sound once for all who want it and offers it as a data URL', async () => {
    served.set('click.wav', 'RIFF....');
    // Both calls start before the file is there and share one running load; the empty URL is
    // filtered out. The later call finds the stored file.
    await Promise.all([audio.preloadGameAudioUrls(['click.wav', '']), audio.loadGameAudio('click.wav')]);
    await audio.loadGameAudio('click.wav');
    expect(fetched).toEqual(['click.wav']);
    expect(audio.getGameAudioPlaybackUrl('click.wav')).toBe(`data:audio/wav;base64,${btoa('RIFF....')}`);
  });

  it('counts broken sounds as done and asks for them again', async () => {
    // A WAV file must begin with RIFF, so this payload is refused and not stored, like an error
    // page served in place of a sound.
    served.set('page.wav', '<html>');
    served.set('theme.mp3', 'ID3');
    const percents: number[] = [];
    await audio.preloadGameAudioUrls(['page.wav', 'gone.ogg', 'theme.mp3'], (percent) =>
      percents.push(percent),
    );
    // One of three is 33 percent and two are 67. Failures count too, since `loadGameAudio`
    // resolves even then.
    expect(percents).toEqual([0, 33, 67, 100]);
    expect(audio.getGameAudioPlaybackUrl('page.wav')).toBe('page.wav');
    await audio.loadGameAudio('page.wav');
    // A failed load leaves the list of running loads, so asking again downloads again.
    expect(fetched.filter((url) => url === 'page.wav')).toHaveLength(2);
  });

  it('decodes a sound once for all who want it', async () => {
    const decodeAudioData = vi.fn(async () => ({}));
    class Context {
      decodeAudioData = decodeAudioData;
    }
    vi.stubGlobal('window', { AudioContext: Context });
    served.set('theme.mp3', 'ID3');
    // Without a context only the file is kept. The three calls after the context exists find it
    // undecoded and share one decoding.
    await audio.loadGameAudio('theme.mp3');
    audio.ensureGameAudioContext();
    await Promise.all([1, 2, 3].map(() => audio.loadGameAudio('theme.mp3')));
    vi.unstubAllGlobals();
    expect(decodeAudioData).toHaveBeenCalledOnce();
    expect(audio.getGameAudioBuffer('theme.mp3')).not.toBeNull();
  });

  it('plays nothing that nobody would hear', () => {
    expect(audio.playCachedGameAudio('click.wav', 0.001)).toBeNull();
  });
});

describe('a sound that is still being decoded', () => {
  /** Volumes of what plays now, by what plays it. */
  let heard: { element?: number; context?: number };
  // Set when decoding begins, so each test chooses when it ends.
  let endDecoding: () => void;
  let mayElementsPlay: boolean;

  beforeEach(() => {
    heard = {};
    mayElementsPlay = true;
    vi.useFakeTimers();
    class Element extends EventTarget {
      paused = true;
      ended = false;
      currentTime = 0;
      volume = 1;
      setAttribute() {}
      async play() {
        // The element then stays paused, which is how `playWhileDecoding` knows that nobody has
        // heard the sound yet.
        if (!mayElementsPlay) throw new Error('NotAllowedError');
        this.paused = false;
        heard.element = this.volume;
      }
      pause() {
        this.paused = true;
        delete heard.element;
      }
    }
    class Source extends EventTarget {
      connect(gain: { connect: () => void; gain: { value: number } }) {
        // The volume is read at the moment of connecting; a gain changed only later would not show
        // here.
        heard.context = gain.gain.value;
        return gain;
      }
      start() {}
      stop() {
        delete heard.context;
      }
      disconnect() {}
    }
    class Context {
      state = 'running';
      currentTime = 0;
      createBufferSource = () => new Source();
      createGain = () => ({ gain: { value: 1 }, connect: () => {}, disconnect: () => {} });
      decodeAudioData = () =>
        new Promise((resolve) => {
          endDecoding = () => resolve({ duration: 4 });
        });
    }
    vi.stubGlobal('navigator', { userAgent: 'Android' });
    vi.stubGlobal('document', { createElement: () => new Element() });
    vi.stubGlobal('window', { AudioContext: Context });
    audio.ensureGameAudioContext();
    served.set('hit.mp3', 'ID3');
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  /** The sound's file is there, and its decoding has begun. */
  async function play(loop = false) {
    // Not awaited, because this promise also waits for the decoding, which ends only when the test
    // calls `endDecoding`.
    audio.loadGameAudio('hit.mp3');
    // Advancing by zero lets the pending promises run, so the download finishes and decoding
    // begins.
    await vi.advanceTimersByTimeAsync(0);
    return audio.playCachedGameAudio('hit.mp3', 0.3, loop);
  }
  async function decodeAfter(ms: number) {
    await vi.advanceTimersByTimeAsync(ms);
    endDecoding();
    await vi.advanceTimersByTimeAsync(0);
  }

  it('is heard at once, and not again when it is decoded', async () => {
    await play();
    expect(heard).toEqual({ element: 0.3 });
    await decodeAfter(100);
    // A short sound that was already heard stays with its element; a change to the buffer would
    // play it twice.
    expect(heard).toEqual({ element: 0.3 });
  });

  it('goes on decoded when it loops, as loud as it is by then', async () => {
    const loop = await play(true);
    // The buffer must take over at 0.1, not at the 0.3 it began with. A loop is replaced however
    // long decoding took.
    loop?.setVolume(0.1);
    await decodeAfter(5000);
    expect(heard).toEqual({ context: 0.1 });
    loop?.stop();
    expect(heard).toEqual({});
  });

  it.each([
    ['begins decoded', 300, { context: 0.3 }],
    ['is dropped after more than a second', 1500, {}],
  ])('where elements need a touch first %s', async (_what, ms, expected) => {
    // After 300 ms the decoded sound may still begin. After 1500 ms it would come too late for
    // what it belongs to, so listeners only get the ended event.
    mayElementsPlay = false;
    const onEnded = vi.fn();
    (await play())?.onEnded(onEnded);
    expect(heard).toEqual({});
    await decodeAfter(ms);
    expect(heard).toEqual(expected);
    expect(onEnded).toHaveBeenCalledTimes(ms > 1000 ? 1 : 0);
  });

  it('waits on iPhones, which would play an element at full volume', async () => {
    vi.stubGlobal('navigator', { userAgent: 'iPhone' });
    await play();
    expect(heard).toEqual({});
    await decodeAfter(100);
    expect(heard).toEqual({ context: 0.3 });
  });

  it('stays silent when it was stopped before', async () => {
    // The handle remembers the stop, so the end of decoding starts nothing.
    (await play(true))?.stop();
    await decodeAfter(100);
    expect(heard).toEqual({});
  });
});
