import type { ByteProgress } from '#media/assetManager.ts';

/** The download fills the bar up to this percentage; decoding and restoring the session take the rest. */
const preloadProgressCap = 90;
export const firstSplashPercent = 5;

export function splashPercent(percent: number, bytes?: ByteProgress): number {
  if (!bytes || bytes.totalBytes <= 0) {
    return Math.max(firstSplashPercent, Math.round((percent / 100) * preloadProgressCap));
  }
  if (bytes.loadedBytes === 0) return firstSplashPercent;
  return Math.max(1, Math.round((bytes.loadedBytes / bytes.totalBytes) * preloadProgressCap));
}
