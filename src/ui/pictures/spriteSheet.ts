/*
 * Supplies components with the URL of one shared icon sheet and replaces it with an in-memory copy
 * once that is ready. prepareUiSprites decodes the sheet and then calls the subscribed listeners,
 * so that each mounted useUiSpriteSheetUrl reads its snapshot again. While a core preload exists,
 * the snapshot is empty until there is an object URL; without a preload it falls back to the plain
 * URL.
 */
import { useSyncExternalStore } from 'react';
import { getCorePreload, getExistingObjectUrl, getObjectUrl, loadImageCanvas } from '#media/assetManager.ts';
import { mediaUrl } from '#media/mediaUrl.ts';

const uiSpriteSheetUrl = mediaUrl('src/assets/kit/ui-sprites.webp');

const imageTimeoutMs = 6000;
const listeners = new Set<() => void>();

function subscribeUiSprites(listener: () => void): () => void {
  listeners.add(listener);
  // The end of the preload also triggers a fresh read, so a subscriber does not depend on
  // prepareUiSprites alone.
  void getCorePreload()?.then(listener);
  return () => {
    listeners.delete(listener);
  };
}

const currentSheetUrl = () => getExistingObjectUrl(uiSpriteSheetUrl) ?? uiSpriteSheetUrl;

/** Empty until the sprite sheet has loaded. */
const shownSheetUrl = () =>
  getCorePreload() ? (getExistingObjectUrl(uiSpriteSheetUrl) ?? '') : currentSheetUrl();

function loadSheetElement(): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image();
    // Removes the timer and both handlers before settling, so a late load or timeout finds nothing
    // left to call.
    const finish = (settle: () => void) => {
      clearTimeout(timer);
      image.onload = null;
      image.onerror = null;
      settle();
    };
    const fail = () => finish(() => reject(new Error('Failed to load ui-sprites.webp')));
    const timer = setTimeout(fail, imageTimeoutMs);
    image.crossOrigin = 'anonymous';
    image.decoding = 'async';
    image.onload = () => finish(() => resolve(image));
    image.onerror = fail;
    // Assigned last, because it starts the request: the handlers and the CORS mode must be in
    // place by then.
    image.src = currentSheetUrl();
  });
}

function loadUiSpriteSheet(): Promise<HTMLCanvasElement | HTMLImageElement> {
  return loadImageCanvas(uiSpriteSheetUrl).catch(loadSheetElement);
}

/** Decodes the sprite sheet during the splash screen and switches all icons to the copy in memory. Never rejects. */
export async function prepareUiSprites(): Promise<void> {
  getObjectUrl(uiSpriteSheetUrl);
  try {
    await loadUiSpriteSheet();
  } catch {
    // The icons keep using the sheet's URL.
    return;
  }
  for (const listener of listeners) listener();
}

export function useUiSpriteSheetUrl(): string {
  return useSyncExternalStore(subscribeUiSprites, shownSheetUrl, () => uiSpriteSheetUrl);
}
