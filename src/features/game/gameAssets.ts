import { type PreloadProgress, preloadAssetGroups } from '#runtime/media/assetManager.ts';
import { findGame } from './games.ts';

/** The lobby shows a download bar for such games only. */
export const hasGameAssets = (slug: string) => (findGame(slug)?.media.urls.length ?? 0) > 0;

const loadedGames = new Set<string>();

/** Since the page began: all that a match of the game needs is in memory. */
export const isGameLoaded = (slug: string) => loadedGames.has(slug);

/** Ends when a match of the game can begin at once; fails when the media server cannot be reached. */
export async function preloadGameAssets(
  slug: string | undefined,
  onProgress: PreloadProgress = () => {},
): Promise<void> {
  const media = findGame(slug)?.media;
  if (slug && media) {
    await preloadAssetGroups([...media.bundles], onProgress);
    await media.preload(media.urls);
    loadedGames.add(slug);
  }
  onProgress(100);
}
