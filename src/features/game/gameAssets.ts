import { releaseGameAudio } from '#core/audio/gameAudio.ts';
import {
  areGroupsLoaded,
  dropGameCanvases,
  type PreloadProgress,
  preloadAssetGroups,
} from '#media/assetManager.ts';
import { findGame } from './games.ts';

/** Only these games have a download bar in the lobby. */
export const hasGameAssets = (slug: string) => (findGame(slug)?.media.urls.length ?? 0) > 0;

const loadedGames = new Set<string>();

/** True when all media of the game have been loaded since the page was opened. */
export const isGameLoaded = (slug: string) => loadedGames.has(slug);

/** Resolves when a match of the game can begin at once; rejects when media could not be downloaded. */
export async function preloadGameAssets(
  slug: string | undefined,
  onProgress: PreloadProgress = () => {},
): Promise<void> {
  const media = findGame(slug)?.media;
  if (slug && media) {
    await preloadAssetGroups([...media.bundles], onProgress);
    await media.preload(media.urls);
    if (!areGroupsLoaded(media.bundles)) throw new Error(`Media of ${slug} are missing`);
    loadedGames.add(slug);
  }
  onProgress(100);
}

/** Frees the decoded pictures and sounds of all games. Their files stay, so that the next lobby decodes them again. */
export function releaseGameAssets() {
  dropGameCanvases();
  releaseGameAudio();
  for (const slug of loadedGames) findGame(slug)?.media.release?.();
}

/** Decodes again what has been freed. */
export async function decodeGameAssets(slug: string) {
  const media = findGame(slug)?.media;
  await media?.preload(media.urls);
}

const firstLoads = new Map<string, Promise<void>>();

/**
 * For React's `use`: resolves after the first try to load the game's media, as a board without pictures is better than
 * none. Null when they are there.
 */
export function awaitGameAssets(slug: string): Promise<void> | null {
  if (!hasGameAssets(slug) || isGameLoaded(slug)) return null;
  const known = firstLoads.get(slug);
  if (known) return known;
  const load = preloadGameAssets(slug).catch(() => {});
  firstLoads.set(slug, load);
  return load;
}
