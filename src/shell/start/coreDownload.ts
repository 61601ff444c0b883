import { type PreloadProgress, preloadAssetGroups } from '#media/assetManager.ts';

let early: Promise<void> | null = null;
let latest: Parameters<PreloadProgress> | null = null;
let listener: PreloadProgress = () => {};

/** Starts downloading the interface's media before the first render, as the start waits for them. */
export function startCoreDownload() {
  early = preloadAssetGroups(['core'], (...progress) => {
    latest = progress;
    listener(...progress);
  });
  // The caller of `downloadCore` handles a failure.
  early.catch(() => {});
}

/** Returns the running download to the first caller and a new one to every other. */
export function downloadCore(onProgress: PreloadProgress): Promise<void> {
  const download = early;
  early = null;
  if (!download) return preloadAssetGroups(['core'], onProgress);
  listener = onProgress;
  if (latest) onProgress(...latest);
  return download;
}
