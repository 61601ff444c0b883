import { keepOnlyBundles } from './bundles.ts';
import { getMediaBase } from './mediaBase.ts';

export interface AssetEntry {
  /** URL of the single file, and its asset key; games read it from memory only. */
  key: string;
  /** Offset of the first byte in the decrypted bundle. */
  offset: number;
  length: number;
  mime: string;
  /** Source path of the file. */
  id?: string;
}

export interface AssetGroup {
  bundleUrl: string;
  /** 0 when the size is not known. */
  bundleBytes: number;
  /** The bundle file is AES-GCM ciphertext; `iv` and `authTag` are base64. */
  encrypted?: boolean;
  iv?: string;
  authTag?: string;
  assets: AssetEntry[];
}

export interface AssetManifest {
  groups: Record<string, AssetGroup>;
  /** Base64 of the raw AES key of every encrypted group. */
  key?: string;
}

declare global {
  interface ImportMetaEnv {
    /** Name of the manifest that this build was made with. */
    readonly VITE_MEDIA_MANIFEST?: string;
  }
}

interface IndexedAsset extends AssetEntry {
  groupId: string;
}

interface ManifestIndex {
  manifest: AssetManifest;
  assets: Map<string, IndexedAsset>;
}

const manifestTimeoutMs = 10_000;

let current: ManifestIndex | null = null;
let inFlight: Promise<ManifestIndex> | null = null;

/** URL of a name in the manifest, which has relative paths so that a build works under any URL. */
export const mediaAddress = (name: string) => (/^https?:/i.test(name) ? name : `${getMediaBase()}/${name}`);

function withAddresses(manifest: AssetManifest): AssetManifest {
  const groups = Object.entries(manifest.groups).map(([id, group]) => {
    const assets = group.assets.map((asset) => ({ ...asset, key: mediaAddress(asset.key) }));
    return [id, { ...group, bundleUrl: mediaAddress(group.bundleUrl), assets }];
  });
  return { ...manifest, groups: Object.fromEntries(groups) };
}

/**
 * Requests the manifest of this very build, as later ones may have other media. The server keeps it for a week, and only
 * the latest one after that.
 */
export async function requestManifest(options: RequestInit): Promise<Response> {
  const latest = 'asset-manifest.json';
  const own = import.meta.env.VITE_MEDIA_MANIFEST || latest;
  const response = await fetch(`${getMediaBase()}/${own}`, options);
  return response.status === 404 && own !== latest ? fetch(`${getMediaBase()}/${latest}`, options) : response;
}

async function fetchManifest(): Promise<ManifestIndex> {
  const abort = new AbortController();
  const timer = setTimeout(() => abort.abort(), manifestTimeoutMs);
  try {
    const response = await requestManifest({ cache: 'no-cache', signal: abort.signal });
    if (!response.ok) throw new Error(`asset-manifest.json failed: ${response.status}`);
    const manifest = withAddresses(await response.json());
    const assets = new Map<string, IndexedAsset>();
    for (const [groupId, group] of Object.entries(manifest.groups)) {
      for (const asset of group.assets) assets.set(asset.key, { ...asset, groupId });
    }
    return { manifest, assets };
  } finally {
    clearTimeout(timer);
  }
}

export async function loadManifestIndex(force = false): Promise<ManifestIndex> {
  if (inFlight) return inFlight;
  if (current && !force) return current;
  const request = fetchManifest();
  inFlight = request;
  try {
    const index = await request;
    if (inFlight === request) {
      current = index;
      const groups = Object.values(index.manifest.groups);
      void keepOnlyBundles(new Set(groups.map(({ bundleUrl }) => bundleUrl)));
    }
    return index;
  } finally {
    if (inFlight === request) inFlight = null;
  }
}

export const loadManifest = async (): Promise<AssetManifest> => (await loadManifestIndex()).manifest;

/** The manifest in memory; null before the first has loaded. */
export const getKnownManifest = (): AssetManifest | null => current?.manifest ?? null;

export const findAsset = (key: string): IndexedAsset | null => current?.assets.get(key) ?? null;

/** Whether the asset is a game's and therefore has no URL of its own; false while no manifest is loaded. */
export const isGameAsset = (key: string): boolean => findAsset(key)?.groupId.startsWith('game:') ?? false;

export function forgetManifest() {
  current = null;
  inFlight = null;
}
