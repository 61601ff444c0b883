import { beforeEach, describe, expect, it, vi } from 'vitest';

const served = new Map<string, string>();
const fetched: string[] = [];
let audio: typeof import('./gameAudio.ts');

beforeEach(async () => {
  served.clear();
  fetched.length = 0;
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
    await Promise.all([audio.preloadGameAudioUrls(['click.wav', '']), audio.loadGameAudio('click.wav')]);
    await audio.loadGameAudio('click.wav');
    expect(fetched).toEqual(['click.wav']);
    expect(audio.getGameAudioPlaybackUrl('click.wav')).toBe(`data:audio/wav;base64,${btoa('RIFF....')}`);
  });

  it('counts broken sounds as done and asks for them again', async () => {
    served.set('page.wav', '<html>');
    served.set('theme.mp3', 'ID3');
    const percents: number[] = [];
    await audio.preloadGameAudioUrls(['page.wav', 'gone.ogg', 'theme.mp3'], (percent) =>
      percents.push(percent),
    );
    expect(percents).toEqual([0, 33, 67, 100]);
    expect(audio.getGameAudioPlaybackUrl('page.wav')).toBe('page.wav');
    await audio.loadGameAudio('page.wav');
    expect(fetched.filter((url) => url === 'page.wav')).toHaveLength(2);
  });

  it('decodes a sound once for all who want it', async () => {
    const decodeAudioData = vi.fn(async () => ({}));
    class Context {
      decodeAudioData = decodeAudioData;
    }
    vi.stubGlobal('window', { AudioContext: Context });
    served.set('theme.mp3', 'ID3');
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
