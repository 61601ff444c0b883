import { createStore } from 'zustand/vanilla';
import type { ByteProgress } from '#media/assetManager.ts';

/** The download fills the bar up to this percentage; decoding and restoring the session take the rest. */
const preloadProgressCap = 90;
const firstSplashPercent = 5;

function splashPercent(percent: number, bytes?: ByteProgress): number {
  if (!bytes || bytes.totalBytes <= 0) {
    return Math.max(firstSplashPercent, Math.round((percent / 100) * preloadProgressCap));
  }
  if (bytes.loadedBytes === 0) return firstSplashPercent;
  return Math.max(1, Math.round((bytes.loadedBytes / bytes.totalBytes) * preloadProgressCap));
}

interface StartUpProgress {
  percent: number;
  bytes: ByteProgress | null;
}

const beginning: StartUpProgress = { percent: firstSplashPercent, bytes: null };

/** Changes many times a second; as state of the shell it would render the whole page each time. */
export const startUpProgress = createStore<StartUpProgress>()(() => beginning);

export const restartProgress = () => startUpProgress.setState(beginning);

export function showProgress(percent: number, bytes?: ByteProgress) {
  startUpProgress.setState({ percent: splashPercent(percent, bytes), ...(bytes && { bytes }) });
}
