/*
 * Keeps downloaded media in memory and hands out single files as bytes, blobs or URLs. A group is
 * one bundle: it is fetched, decrypted if needed, and cut into views by the manifest's offsets.
 * Requests for the same bundle share one running load, and blobs and object URLs are made from the
 * finished views when first asked for. forgetAssets resets this state.
 */
import { type Bytes, decryptBundle, dropCachedBundle, fetchBundleBytes } from './bundles.ts';
import {
  type AssetGroup,
  type AssetManifest,
  findAsset,
  isGameAsset,
  loadManifestIndex,
} from './mediaManifest.ts';

type ByteListener = (loaded: number) => void;

interface BundleLoad {
  bytes: Promise<Bytes>;
  listeners: Set<ByteListener>;
  /** Last reported number of bytes; null before the first report. */
  loaded: number | null;
}

interface LoadedAsset {
  /** A view into the group's bundle: callers get copies. */
  bytes: Bytes;
  mime: string;
}

const loadedGroups = new Map<string, { bundleUrl: string; bytes: Bytes }>();
/**
 * Running loads by bundle URL. An entry goes away when its load ends, so a failed one can be tried
 * again.
 */
const bundleLoads = new Map<string, BundleLoad>();
const assets = new Map<string, LoadedAsset>();
const objectUrls = new Map<string, string>();
/** One blob for each bundle, as slicing a blob for a file copies nothing. */
const bundleBlobs = new WeakMap<ArrayBuffer, Blob>();

async function readBundle(group: AssetGroup, manifest: AssetManifest, report: ByteListener): Promise<Bytes> {
  const { bundleUrl, bundleBytes } = group;
  const downloadAgain = async () => {
    await dropCachedBundle(bundleUrl);
    return fetchBundleBytes(bundleUrl, bundleBytes, report, true);
  };
  const file = await fetchBundleBytes(bundleUrl, bundleBytes, report);
  if (group.encrypted && manifest.key) {
    try {
      // The await is needed: without it a rejected decryption would bypass the catch and its
      // second download.
      return await decryptBundle(group, file, manifest.key);
    } catch {
      return decryptBundle(group, await downloadAgain(), manifest.key);
    }
  }
  // A plain file is judged by its length: 4 bytes for a bundle of 5 lead to a new download.
  return file.length === bundleBytes ? file : downloadAgain();
}

function startBundleLoad(groupId: string, group: AssetGroup, manifest: AssetManifest): BundleLoad {
  const { bundleUrl, bundleBytes } = group;
  const listeners = new Set<ByteListener>();
  const report = (loaded: number) => {
    load.loaded = loaded;
    for (const listener of listeners) listener(loaded);
  };
  const run = async () => {
    try {
      const bytes = await readBundle(group, manifest, report);
      // If the caches were cleared meanwhile, this load is outdated.
      if (bundleLoads.get(bundleUrl) === load) loadedGroups.set(groupId, { bundleUrl, bytes });
      report(bundleBytes);
      return bytes;
    } finally {
      if (bundleLoads.get(bundleUrl) === load) bundleLoads.delete(bundleUrl);
    }
  };
  // run starts in a microtask, so load is assigned and registered before run or report uses it,
  // and the first caller is already listening.
  const load: BundleLoad = { bytes: Promise.resolve().then(run), listeners, loaded: null };
  bundleLoads.set(bundleUrl, load);
  return load;
}

async function awaitBundle(load: BundleLoad, onBytes: ByteListener): Promise<Bytes> {
  load.listeners.add(onBytes);
  // Someone who joins a running load gets the last count at once instead of waiting for the next
  // report.
  if (load.loaded !== null) onBytes(load.loaded);
  try {
    return await load.bytes;
  } finally {
    load.listeners.delete(onBytes);
  }
}

export async function loadAssetGroup(
  groupId: string,
  manifest: AssetManifest,
  onBytes: ByteListener = () => {},
): Promise<Bytes> {
  const group = manifest.groups[groupId];
  if (!group) throw new Error(`Unknown asset group: ${groupId}`);
  const { bundleUrl, bundleBytes } = group;
  const known = loadedGroups.get(groupId);
  // The URL must match too, as a newer manifest can give the same group another bundle with other
  // offsets.
  const isKnown = known?.bundleUrl === bundleUrl;
  const bytes = isKnown
    ? known.bytes
    : await awaitBundle(bundleLoads.get(bundleUrl) ?? startBundleLoad(groupId, group, manifest), onBytes);
  for (const { key, offset, length, mime } of group.assets) {
    // subarray shares the bundle's memory. A key that is already present keeps the bytes it has.
    if (!assets.has(key)) assets.set(key, { bytes: bytes.subarray(offset, offset + length), mime });
  }
  if (isKnown) onBytes(bundleBytes);
  return bytes;
}

export const isGroupLoaded = (groupId: string, group: AssetGroup): boolean =>
  loadedGroups.get(groupId)?.bundleUrl === group.bundleUrl &&
  group.assets.every(({ key }) => assets.has(key));

/** A copy of the asset's bytes, which the caller may change or transfer. */
export async function fetchMediaBytes(key: string): Promise<Bytes> {
  const known = assets.get(key);
  if (known) return known.bytes.slice();
  let index = await loadManifestIndex();
  // The manifest in memory may be older than the key, so it is loaded anew once before the key
  // counts as unknown.
  if (!index.assets.has(key)) index = await loadManifestIndex(true);
  const asset = index.assets.get(key);
  if (!asset) throw new Error(`Unknown media asset: ${key}`);
  const bundle = await loadAssetGroup(asset.groupId, index.manifest);
  return assets.get(key)?.bytes.slice() ?? bundle.slice(asset.offset, asset.offset + asset.length);
}

export const isSvgKey = (key: string): boolean => /\.svg(?=$|[?#])/i.test(key);

export function mediaTypeOfKey(key: string): string {
  const mime = assets.get(key)?.mime ?? findAsset(key)?.mime ?? 'application/octet-stream';
  // A browser does not draw an SVG blob under another type, so the key's ending outweighs a
  // manifest type without svg in it.
  return isSvgKey(key) && !mime.includes('svg') ? 'image/svg+xml' : mime;
}

/** Blob of a loaded asset; null when its bytes are not in memory. */
export function getAssetBlob(key: string): Blob | null {
  const asset = assets.get(key);
  if (!asset) return null;
  const { buffer, byteOffset, byteLength } = asset.bytes;
  let bundle = bundleBlobs.get(buffer);
  if (!bundle) {
    bundle = new Blob([buffer]);
    bundleBlobs.set(buffer, bundle);
  }
  // byteOffset counts from the start of the buffer that the blob holds. With files of 5 and 6
  // bytes in a bundle at the buffer's start, the second one is slice(5, 11).
  return bundle.slice(byteOffset, byteOffset + byteLength, mediaTypeOfKey(key));
}

/** Object URL of a loaded asset; null when its bytes are not in memory. */
export function getObjectUrl(key: string): string | null {
  const made = objectUrls.get(key);
  if (made) return made;
  const blob = getAssetBlob(key);
  if (!blob) return null;
  const url = URL.createObjectURL(blob);
  objectUrls.set(key, url);
  return url;
}

export const getExistingObjectUrl = (key: string): string | null => objectUrls.get(key) ?? null;

/** A URL that an element can load; empty for game media, which have none. */
export function resolveAssetUrl(key: string): string {
  if (!key || isGameAsset(key)) return '';
  return getObjectUrl(key) ?? key;
}

export async function getAssetUrl(key: string): Promise<string> {
  // isGameAsset needs the manifest; before it is loaded, a game key would pass as an ordinary one.
  await loadManifestIndex();
  if (isGameAsset(key)) throw new Error(`Game asset has no URL (use memory APIs): ${key}`);
  return key;
}

export function forgetAssets() {
  for (const url of objectUrls.values()) URL.revokeObjectURL(url);
  objectUrls.clear();
  assets.clear();
  // A load still running then finds itself unregistered and does not put its bundle back into
  // loadedGroups.
  bundleLoads.clear();
  loadedGroups.clear();
}
