// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

/** What the audio output would play. */
const output = { level: 0, isPlaying: false, starts: 0 };

/**
 * Only types here: beforeEach imports the modules after the mocks are registered, so that each
 * test gets its own copies of module variables such as `holds` and `fadeNumber`.
 */
let music: typeof import('./backgroundMusic.ts');
let volume: typeof import('./volume.ts');
let settings: typeof import('../settings/store.ts').settingsStore;

beforeEach(async () => {
  // A fade reads performance.now in each animation frame, so both clocks have to move together.
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'performance', 'setTimeout'] });
  vi.resetModules();
  Object.assign(output, { level: 0, isPlaying: false, starts: 0 });
  vi.doMock('./gameAudio.ts', () => ({
    ensureGameAudioContext: () => null,
    getGameAudioBuffer: () => null,
    loadGameAudio: async () => {},
    preloadGameAudioUrls: async () => {},
  }));
  vi.doMock('./musicOutput.ts', () => ({
    BACKGROUND_MUSIC_URL: 'theme.mp3',
    getMusicLevel: () => output.level,
    setMusicLevel: (level: number) => {
      output.level = level;
    },
    isMusicPlaying: () => output.isPlaying,
    startMusic: () => {
      // updateMusic calls startMusic at each change while music may play, so only a start from
      // silence counts.
      if (!output.isPlaying) output.starts += 1;
      output.isPlaying = true;
    },
    stopMusic: () => {
      output.isPlaying = false;
    },
    releaseMusic: () => {},
  }));
  music = await import('./backgroundMusic.ts');
  volume = await import('./volume.ts');
  settings = (await import('../settings/store.ts')).settingsStore;
  settings.getState().setMusicVolume(25);
  await music.enableBackgroundMusic();
});
afterEach(() => {
  vi.useRealTimers();
});

const pass = (ms: number) => vi.advanceTimersByTime(ms);

function hidePage(hidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
}

describe('the background music', () => {
  it('fades in evenly', () => {
    // Half of the 900 ms fade: 0.5 * 0.5 * (3 - 2 * 0.5) = 0.5 of 0.025. The last frame comes
    // slightly before 450 ms, hence the tolerance.
    pass(450);
    expect(output.level).toBeCloseTo(0.0125, 3);
    pass(470);
    expect(output.level).toBe(0.025);
  });

  // Ducking leaves a twentieth: 0.025 becomes 0.00125, still above the faint limit of 0.001, but
  // 0.015 would become 0.00075, so the music fades to zero and stops.
  it.each([
    [25, 0.025, 0.00125, true],
    [15, 0.015, 0, false],
  ])('at %d percent goes from %d to %d while the user talks', (percent, open, ducked, keepsPlaying) => {
    settings.getState().setMusicVolume(percent);
    pass(1000);
    expect(output.level).toBeCloseTo(open, 6);
    volume.setTalkDucking(true);
    // A change between two audible levels takes the quick fade of 180 ms; fading out to a stop
    // takes 700 ms, and coming back from silence 900 ms.
    pass(keepsPlaying ? 200 : 720);
    expect(output.level).toBeCloseTo(ducked, 6);
    expect(output.isPlaying).toBe(keepsPlaying);
    volume.setTalkDucking(false);
    pass(keepsPlaying ? 200 : 920);
    expect(output.level).toBeCloseTo(open, 6);
  });

  it('returns when the last of those who held it lets go', () => {
    pass(1000);
    music.holdBackgroundMusic(true);
    music.holdBackgroundMusic(true);
    music.holdBackgroundMusic(false);
    pass(800);
    expect(output.isPlaying).toBe(false);
    music.holdBackgroundMusic(false);
    // No time passes here: the output starts at once, and only its level fades in.
    expect(output.isPlaying).toBe(true);
  });

  it('stops at once in a hidden page and comes back with it', () => {
    pass(1000);
    hidePage(true);
    expect(output).toMatchObject({ level: 0, isPlaying: false });
    music.setBackgroundMusicSuppressed(true);
    hidePage(false);
    // Each reason for silence counts by itself, so showing the page does not lift the suppression.
    expect(output.isPlaying).toBe(false);
    music.setBackgroundMusicSuppressed(false);
    pass(1000);
    expect(output).toMatchObject({ level: 0.025, isPlaying: true });
  });

  it('goes on without a new start when a fade out is called off', () => {
    pass(1000);
    music.setBackgroundMusicSuppressed(true);
    // Less than half of the 700 ms fade out. The new fade takes a new number, so the old one never
    // reaches its stop.
    pass(300);
    music.setBackgroundMusicSuppressed(false);
    pass(1000);
    expect(output).toMatchObject({ level: 0.025, isPlaying: true, starts: 1 });
  });
});
