// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from 'vitest';

let unlock: typeof import('./audioUnlock.ts');
let audioSession: { type: string };

/** Records what is played. Loads the module anew, because it remembers the device's state. */
function fakeContext(state = 'suspended') {
  const started: string[] = [];
  const node = (name: string) => ({
    // Returns its argument as the real method does, so that connect calls can be chained.
    connect: (next: object) => next,
    // Goes into the same list under a longer name, so a filter for "tone" does not count it.
    disconnect: () => started.push(`${name} gone`),
    start: () => started.push(name),
    stop: () => {},
    frequency: {},
    gain: {},
  });
  const context = {
    state,
    sampleRate: 48000,
    started,
    destination: {},
    // An async function runs at once up to its first await, so the state is already "running" when
    // resume returns. The tests of the synchronous unlock rely on that.
    resume: async () => {
      context.state = 'running';
    },
    createBuffer: () => ({}),
    createBufferSource: () => node('frame'),
    createOscillator: () => node('tone'),
    createGain: () => node('gain'),
  };
  return context as typeof context & AudioContext;
}

beforeEach(async () => {
  document.body.replaceChildren();
  vi.restoreAllMocks();
  // Playback is refused as in a browser without a user gesture; the unlock has to work all the
  // same.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(new Error('NotAllowedError'));
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue();
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockReturnValue();
  audioSession = { type: 'auto' };
  vi.stubGlobal('navigator', {
    userAgent: 'Mozilla/5.0 (Linux; Android 14)',
    platform: 'Linux',
    maxTouchPoints: 5,
    audioSession,
  });
  vi.resetModules();
  unlock = await import('./audioUnlock.ts');
});

/**
 * An iPad can report itself as MacIntel, so only maxTouchPoints, added by the cases below, tells
 * it from a Mac.
 */
const apple = { userAgent: 'Mozilla/5.0 (Macintosh)', platform: 'MacIntel', audioSession: undefined };

describe('unlocking', () => {
  it.each([
    ['an Android phone', {}, ['frame']],
    ['a tablet that calls itself a computer', { ...apple, maxTouchPoints: 5 }, ['frame', 'tone']],
    ['a computer', { ...apple, maxTouchPoints: 0 }, ['frame']],
  ])('on %s starts %j', (_device, traits, expected) => {
    Object.assign(navigator, traits);
    const context = fakeContext();
    unlock.unlockAudioContext(context);
    expect(context.started).toEqual(expected);
    expect(context.state).toBe('running');
  });

  it('keeps one silent element and one tone, and starts both anew after a release', () => {
    Object.assign(navigator, { ...apple, maxTouchPoints: 5 });
    const context = fakeContext();
    unlock.unlockAudioContext(context);
    // Finds the element and the tone in place and adds neither; only the silent frame is played
    // again.
    unlock.unlockAudioContext(context);
    const first = document.querySelector('audio');
    expect(document.querySelectorAll('audio')).toHaveLength(1);
    unlock.releaseAudioUnlock();
    expect(document.querySelectorAll('audio')).toHaveLength(0);
    unlock.unlockAudioContext(context);
    expect(document.querySelector('audio')).not.toBe(first);
    expect(context.started.filter((name) => name === 'tone')).toHaveLength(2);
  });

  it('survives a context that can do nothing any more', async () => {
    // resume rejects, createBuffer throws and the other methods do not exist, so the unlock meets
    // both a rejected promise and exceptions.
    const closed = {
      state: 'closed',
      resume: () => Promise.reject(new Error('closed')),
      createBuffer: () => {
        throw new Error('closed');
      },
    } as object as AudioContext;
    await expect(unlock.unlockAudioContextAsync(closed)).resolves.toBeUndefined();
  });
});

describe('the audio session', () => {
  it('follows the microphone', () => {
    unlock.setLiveVoiceAudioFlag(true);
    unlock.setRecordingAudioFlag(true);
    // Recording is still on, so neither this nor the reset below ends "play-and-record".
    unlock.setLiveVoiceAudioFlag(false);
    unlock.resetAudioSessionType();
    expect(audioSession.type).toBe('play-and-record');
    unlock.setRecordingAudioFlag(false);
    // No microphone is in use now, so the type drops to "playback"; "auto" comes only with the
    // reset.
    expect(audioSession.type).toBe('playback');
    unlock.resetAudioSessionType();
    expect(audioSession.type).toBe('auto');
  });

  it('falls back to playback where recording is refused', () => {
    let type = 'auto';
    Object.defineProperty(audioSession, 'type', {
      get: () => type,
      // Stands for a device that refuses one type: the throw leaves the value at "auto" until the
      // fallback writes "playback".
      set: (next: string) => {
        if (next === 'play-and-record') throw new Error('refused');
        type = next;
      },
    });
    unlock.setLiveVoiceAudioFlag(true);
    expect(type).toBe('playback');
  });
});
