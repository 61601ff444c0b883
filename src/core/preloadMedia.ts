/*
 * Loads pictures, models and sounds ahead of use. `preloadMediaUrls` sorts each address by kind
 * and runs them all at once; pictures go through the decoding cache first and fall back to a plain
 * image element. Failures are swallowed on the way for pictures and models, so one bad address
 * doesn't stop the others.
 */
import { fetchMediaBytes, getAssetUrl, loadImageCanvas, resolveAssetUrl } from '#media/assetManager.ts';
import { isSoundAssetUrl } from '#media/soundSource.ts';
import { preloadGameAudioUrls } from './audio/gameAudio.ts';

const isMediaUrl = (url: string) => url.includes('/media/');

async function loadableAddress(url: string): Promise<string> {
  // Relative addresses outside /media/ are returned unchanged; the others are looked up, with
  // `resolveAssetUrl` as the fallback.
  if (!/^https?:/i.test(url) && !isMediaUrl(url)) return url;
  return getAssetUrl(url).catch(() => resolveAssetUrl(url));
}

/** Never rejects, like all preloading here: a missing picture is loaded again when it is rendered. */
export async function preloadImage(url: string): Promise<void> {
  if (isMediaUrl(url)) {
    const isDecoded = await loadImageCanvas(url).then(
      () => true,
      () => false,
    );
    if (isDecoded) return;
  }
  const address = await loadableAddress(url);
  if (!address) return;
  await new Promise<void>((resolve) => {
    const image = new Image();
    image.onload = () => resolve();
    image.onerror = () => resolve();
    image.src = address;
  });
}

export async function preloadImages(urls: string[]): Promise<void> {
  await Promise.all(urls.map(preloadImage));
}

export const isModelUrl = (url: string) => /\.(glb|gltf)(?=$|[?#])/i.test(url);

export async function prefetchModelBytes(url: string): Promise<void> {
  await fetchMediaBytes(url).catch(() => {});
}

export async function preloadMediaUrls(urls: readonly string[]): Promise<void> {
  await Promise.all(
    urls.map((url) => {
      // Tested first, because whatever is neither sound nor model is treated as a picture.
      if (isSoundAssetUrl(url)) return preloadGameAudioUrls([url]);
      return isModelUrl(url) ? prefetchModelBytes(url) : preloadImage(url);
    }),
  );
}
