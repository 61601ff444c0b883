import { forgetAssets, isGroupLoaded, loadAssetGroup } from './assetBytes.ts';
import { deleteMediaCaches, purgeOldMediaCaches } from './bundles.ts';
import { type AssetManifest, forgetManifest, getKnownManifest, loadManifestIndex } from './mediaManifest.ts';
import { forgetCanvases } from './pictureCanvases.ts';
import { isDevHost } from './platform.ts';

// Public interface of the media manager.
export {
  fetchMediaBytes,
  getAssetUrl,
  getExistingObjectUrl,
  getObjectUrl,
  resolveAssetUrl,
} from './assetBytes.ts';
export { purgeOldMediaCaches } from './bundles.ts';
export { getMediaBase } from './mediaBase.ts';
export type { AssetEntry, AssetGroup, AssetManifest } from './mediaManifest.ts';
export { isGameAsset, loadManifest } from './mediaManifest.ts';
export {
  decodeGroupImages,
  dropGameCanvases,
  loadImageCanvas,
  peekImageCanvas,
  putImageCanvas,
  setImageCanvasOverride,
} from './pictureCanvases.ts';

export interface ByteProgress {
  loadedBytes: number;
  totalBytes: number;
}

export type PreloadProgress = (percent: number, bytes?: ByteProgress) => void;

let corePreload: Promise<void> | null = null;

/**
 * Resolves when the interface's own media have loaded or failed; null when no preload is running. Await it before
 * loading one of them, which would otherwise be downloaded twice.
 */
export const getCorePreload = () => corePreload;

/** Loads whole groups in parallel. A failed group counts as done: its media are loaded later, on demand. */
export function preloadAssetGroups(groupIds: string[], onProgress?: PreloadProgress): Promise<void> {
  const preload = preloadGroups(groupIds, onProgress);
  if (groupIds.includes('core')) {
    const ended = preload
      .catch(() => {})
      .then(() => {
        if (corePreload === ended) corePreload = null;
      });
    corePreload = ended;
  }
  return preload;
}

async function preloadGroups(groupIds: string[], onProgress: PreloadProgress = () => {}) {
  const wanted = [...new Set(groupIds.filter(Boolean))];
  if (wanted.length === 0) return onProgress(100);
  await purgeOldMediaCaches();
  let manifest: AssetManifest;
  try {
    manifest = (await loadManifestIndex(true)).manifest;
  } catch (error) {
    const known = getKnownManifest();
    if (!known && isDevHost()) return onProgress(100);
    if (!known) throw error;
    manifest = known;
  }
  const groups = wanted.flatMap((id) => {
    const group = manifest.groups[id];
    return group ? [{ id, group, done: isGroupLoaded(id, group) }] : [];
  });
  if (groups.length === 0) return onProgress(100);

  const totalBytes = groups.reduce((sum, { group }) => sum + Math.max(group.bundleBytes, 1), 0);
  const loadedOf = new Map(groups.map(({ id, group, done }) => [id, done ? group.bundleBytes : 0]));
  const report = () => {
    const loadedBytes = [...loadedOf.values()].reduce((sum, loaded) => sum + loaded, 0);
    onProgress(Math.min(100, Math.round((100 * loadedBytes) / totalBytes)), { loadedBytes, totalBytes });
  };
  const count = (id: string, loaded: number) => {
    loadedOf.set(id, loaded);
    report();
  };
  report();
  await Promise.all(
    groups
      .filter(({ done }) => !done)
      .map(async ({ id, group }) => {
        await loadAssetGroup(id, manifest, (loaded) => count(id, loaded)).catch(() => {});
        count(id, group.bundleBytes);
      }),
  );
  onProgress(100, { loadedBytes: totalBytes, totalBytes });
}

/** False while a group that the manifest lists is missing from memory, as after a failed download. */
export function areGroupsLoaded(groupIds: readonly string[]): boolean {
  const groups = getKnownManifest()?.groups ?? {};
  return groupIds.every((id) => {
    const group = groups[id];
    return !group || isGroupLoaded(id, group);
  });
}

/** Removes all downloaded media from memory and the caches. */
export async function clearMediaCaches() {
  if (!(await deleteMediaCaches(() => true))) return;
  forgetAssets();
  forgetCanvases();
  forgetManifest();
}
