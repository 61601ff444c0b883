// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { settingsStore } from '#core/settings/store.ts';
import {
  beginBoardLoad,
  beginGraphicsProbe,
  boardLoadStore,
  isBoardReady,
  resetBoardReady,
} from './boardLoadStore.ts';
import { createReadyProbe } from './readyProbe.ts';

const quality = () => settingsStore.getState().graphicsQuality;
let probe: ReturnType<typeof createReadyProbe>;

beforeEach(() => {
  // The probe reads `performance.now()`, so advancing the fake clock sets the frame times it
  // measures.
  vi.useFakeTimers({ toFake: ['performance'] });
  settingsStore.getState().setGraphicsQuality('auto');
  settingsStore.getState().applyAutoGraphicsQuality('high');
  // Sets the load number back to 0, so each test begins with load 1.
  resetBoardReady();
  beginBoardLoad();
  beginGraphicsProbe();
  probe = createReadyProbe();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Simulates frames at this rate, each at the current quality. Returns when the board became ready, or null. */
function draw(fps: number, ms: number): number | null {
  for (let time = 0; time <= ms; time += 1000 / fps) {
    // Reads the quality anew for each frame, as a scene would after the probe has changed it; a
    // frame at an outdated quality is ignored.
    probe.report(quality());
    if (isBoardReady()) return time;
    vi.advanceTimersByTime(1000 / fps);
  }
  return null;
}

describe('a board', () => {
  // Starting from "high", a slower rate first lowers the quality, and the board is ready one frame
  // later. At 5 frames a second, frames are 200 ms apart, so the window runs past its minimum time
  // until it has enough frames or reaches its maximum.
  it.each<[number, GraphicsQuality, number, number]>([
    [60, 'high', 1200, 1300],
    [30, 'medium', 1200, 1350],
    [15, 'optimized', 1200, 1450],
    [5, 'optimized', 2400, 2900],
  ])('with %d frames a second settles on "%s"', (fps, settled, earliest, latest) => {
    const readyAt = draw(fps, 4000);
    expect(quality()).toBe(settled);
    expect(readyAt).toBeGreaterThanOrEqual(earliest);
    expect(readyAt).toBeLessThanOrEqual(latest);
  });

  it('is ready with its first frame when the user has picked the quality', () => {
    settingsStore.getState().setGraphicsQuality('medium');
    // This frame was still drawn at the old quality, so it does not count.
    probe.report('high');
    expect(isBoardReady()).toBe(false);
    probe.report('medium');
    expect(isBoardReady()).toBe(true);
  });

  it('is measured anew after the page was hidden', () => {
    draw(60, 1100);
    const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
    probe.report('high');
    hidden.mockReturnValue(false);
    // Without the reset, the 1100 ms from before would count and the board would be ready here.
    // Measured anew, it needs the 400 ms that follow as well.
    expect(draw(60, 1000)).toBeNull();
    expect(draw(60, 400)).not.toBeNull();
  });

  it('does not count as ready in the next match', () => {
    draw(60, 2000);
    // Load 1 stays recorded as ready, but the current load is now 2. No measurement is pending for
    // it, so a single frame suffices.
    beginBoardLoad();
    expect(isBoardReady()).toBe(false);
    probe.report('high');
    expect(boardLoadStore.getState()).toMatchObject({ loadId: 2, readyLoadId: 2 });
  });
});
