import {
  GRAPHICS_PROBE_MAX_MS,
  GRAPHICS_PROBE_MIN_FRAMES,
  GRAPHICS_PROBE_MIN_MS,
  GRAPHICS_PROBE_WARMUP_MS,
  type GraphicsQuality,
  qualityForFps,
} from '#core/settings/graphics.ts';
import { settingsStore } from '#core/settings/store.ts';
import { boardLoadStore, finishGraphicsProbe, isBoardReady, markBoardReady } from './boardLoadStore.ts';

interface Measurement {
  loadId: number;
  /** `performance.now()` times in milliseconds. */
  warmupUntil: number;
  startedAt: number | null;
  frames: number;
}

/** Determines from a board's frame times when it is ready, and which quality the device can render fluently. */
export function createReadyProbe() {
  let measurement: Measurement | null = null;

  /** Frames per second after the measuring window; null before its end. */
  const measure = (loadId: number): number | null => {
    const now = performance.now();
    if (measurement?.loadId !== loadId) {
      measurement = { loadId, warmupUntil: now + GRAPHICS_PROBE_WARMUP_MS, startedAt: null, frames: 0 };
      return null;
    }
    if (now < measurement.warmupUntil) return null;
    if (measurement.startedAt === null) {
      measurement.startedAt = now;
      return null;
    }
    measurement.frames += 1;
    const elapsed = now - measurement.startedAt;
    const isOver =
      elapsed >= GRAPHICS_PROBE_MIN_MS &&
      (measurement.frames >= GRAPHICS_PROBE_MIN_FRAMES || elapsed >= GRAPHICS_PROBE_MAX_MS);
    return isOver ? (measurement.frames * 1000) / elapsed : null;
  };

  const reset = () => {
    measurement = null;
  };

  /** Call it for every rendered frame, with that frame's quality. */
  const report = (quality: GraphicsQuality) => {
    const load = boardLoadStore.getState();
    if (load.loadId <= 0 || isBoardReady(load)) return;
    const settings = settingsStore.getState();
    if (quality !== settings.graphicsQuality) return;
    if (!load.graphicsProbePending || settings.graphicsQualityManual) return markBoardReady();
    if (document.hidden) return reset();
    const fps = measure(load.loadId);
    if (fps === null) return;
    const measured = qualityForFps(fps);
    if (measured === quality) return markBoardReady();
    // The board is ready with the first frame at the new quality.
    settings.applyAutoGraphicsQuality(measured);
    finishGraphicsProbe();
  };

  return { report, reset };
}
