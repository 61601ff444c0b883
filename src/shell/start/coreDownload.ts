import { type PreloadProgress, preloadAssetGroups } from '#runtime/media/assetManager.ts';

let early: Promise<void> | null = null;
let latest: Parameters<PreloadProgress> | null = null;
let listener: PreloadProgress = () => {};

/** Sends for the interface's media before anything is drawn: on a slow line they are what the start waits for. */
export function startCoreDownload() {
  early = preloadAssetGroups(['core'], (...progress) => {
    latest = progress;
    listener(...progress);
  });
  // Whoever takes the download over learns of a failure.
  early.catch(() => {});
}

/** The running download for the first caller, a new one for every other. */
export function downloadCore(onProgress: PreloadProgress): Promise<void> {
  const download = early;
  early = null;
  if (!download) return preloadAssetGroups(['core'], onProgress);
  listener = onProgress;
  if (latest) onProgress(...latest);
  return download;
}
