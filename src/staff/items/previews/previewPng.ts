/*
 * Gets a preview picture as PNG bytes from one of two places. The given address is tried first; if
 * it fails or holds another format, the media manifest is searched for the asset id and the file
 * listed there is fetched. Both ways pass the same signature check, and a failure of the second
 * reaches the caller.
 */
import { resolveAssetUrl } from '#media/assetManager.ts';
import { type AssetManifest, mediaAddress, requestManifest } from '#media/mediaManifest.ts';
import type { ItemPreviewSubject } from './previewSubjects.ts';

const pngSignature = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a];

/** The file's own bytes; fails when they are not those of a PNG. */
async function fetchPng(url: string, signal: AbortSignal): Promise<Blob> {
  const response = await fetch(url, { signal });
  if (!response.ok) throw new Error('Preview PNG unavailable');
  const bytes = new Uint8Array(await response.arrayBuffer());
  // Checks content, not the declared type. A file that is too short fails too, as a missing byte
  // is undefined and matches nothing.
  if (!pngSignature.every((byte, index) => bytes[index] === byte)) throw new Error('Invalid preview PNG');
  return new Blob([bytes], { type: 'image/png' });
}

export const fetchPreviewPng = (url: string, signal: AbortSignal) => fetchPng(resolveAssetUrl(url), signal);

async function fetchListedPng(assetId: string, signal: AbortSignal): Promise<Blob> {
  const response = await requestManifest({ cache: 'no-store', signal });
  if (!response.ok) throw new Error('Media manifest unavailable');
  const manifest: AssetManifest = await response.json();
  // Only the `core` group is searched; if it is absent, the result is the same error as for an
  // unlisted id.
  const entry = manifest.groups.core?.assets.find(({ id }) => id === assetId);
  if (!entry) throw new Error('Preview PNG missing from manifest');
  return fetchPng(mediaAddress(entry.key), signal);
}

/** The picture in memory may have another format; the single file on the media host is the original. */
export async function loadPreviewPng(
  { previewAssetId, previewUrl }: Pick<ItemPreviewSubject, 'previewAssetId' | 'previewUrl'>,
  signal: AbortSignal,
): Promise<Blob> {
  try {
    return await fetchPreviewPng(previewUrl, signal);
  } catch (failure) {
    // An aborted load must not go on to request the manifest.
    if (signal.aborted) throw failure;
    return fetchListedPng(previewAssetId, signal);
  }
}
