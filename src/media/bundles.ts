import type { AssetGroup } from './mediaManifest.ts';
import { appVersion } from './platform.ts';

export type Bytes = Uint8Array<ArrayBuffer>;

const cachePrefix = 'nuvaro-media-v';

/** Null where the Cache API is missing or fails. */
async function withCache<T>(act: (cache: Cache) => Promise<T>): Promise<T | null> {
  try {
    return await act(await caches.open(cachePrefix + appVersion));
  } catch {
    return null;
  }
}

export const dropCachedBundle = (url: string) => withCache((cache) => cache.delete(url));

/** Deletes this version's bundles that a new manifest no longer names. */
export const keepOnlyBundles = (urls: ReadonlySet<string>) =>
  withCache(async (cache) => {
    const outdated = (await cache.keys()).filter(({ url }) => !urls.has(url));
    await Promise.all(outdated.map(({ url }) => cache.delete(url)));
  });

/** Deletes the media caches whose name passes the test; false without the Cache API. */
export async function deleteMediaCaches(isOutdated: (name: string) => boolean): Promise<boolean> {
  if (!('caches' in globalThis)) return false;
  try {
    const names = (await caches.keys()).filter((name) => name.startsWith(cachePrefix) && isOutdated(name));
    await Promise.all(names.map((name) => caches.delete(name)));
  } catch {
    // A cache that cannot be deleted only uses space.
  }
  return true;
}

export async function purgeOldMediaCaches(version = appVersion): Promise<void> {
  await deleteMediaCaches((name) => name !== cachePrefix + version);
}

/** A download without any progress between two checks is aborted. One check could find a page that was busy or asleep. */
const progressCheckMs = 10_000;

/** `XMLHttpRequest`, because `fetch` reports no reliable progress. */
function downloadBundle(url: string, onBytes: (loaded: number) => void): Promise<Bytes> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('GET', url);
    request.responseType = 'arraybuffer';
    let isSilent = false;
    const watch = setInterval(() => {
      if (isSilent) request.abort();
      isSilent = true;
    }, progressCheckMs);
    request.onloadend = () => clearInterval(watch);
    request.onprogress = ({ loaded }) => {
      isSilent = false;
      if (loaded > 0) onBytes(loaded);
    };
    request.onload = () => {
      if (request.status < 200 || request.status > 299) {
        reject(new Error(`Failed to fetch bundle ${url}: ${request.status}`));
        return;
      }
      const bytes = new Uint8Array<ArrayBuffer>(request.response);
      onBytes(bytes.length);
      resolve(bytes);
    };
    request.onerror = () => reject(new Error(`Failed to fetch bundle ${url}`));
    request.onabort = () => reject(new Error(`Aborted bundle ${url}`));
    request.send();
  });
}

/** The bundle file as the server stores it. `bundleBytes` of 0 or less means an unknown size. */
export async function fetchBundleBytes(
  url: string,
  size: number,
  onBytes: (loaded: number) => void,
  skipCache = false,
): Promise<Bytes> {
  const cached = skipCache
    ? null
    : await withCache(async (cache) => {
        const response = await cache.match(url);
        return response ? new Uint8Array(await response.arrayBuffer()) : null;
      });
  if (cached && (size <= 0 || cached.length === size)) {
    onBytes(size);
    return cached;
  }
  if (cached) await dropCachedBundle(url);
  const bytes = await downloadBundle(url, onBytes);
  if (size > 0 && bytes.length !== size) {
    throw new Error(`Bundle size mismatch for ${url}: got ${bytes.length}, expected ${size}`);
  }
  const headers = { 'Content-Type': 'application/octet-stream', 'Content-Length': String(bytes.length) };
  // Not awaited: the start goes on while a phone writes some megabytes.
  void withCache((cache) => cache.put(url, new Response(bytes, { status: 200, headers })));
  return bytes;
}

const fromBase64 = (text = ''): Bytes => Uint8Array.from(atob(text), (char) => char.charCodeAt(0));

export async function decryptBundle(group: AssetGroup, file: Bytes, manifestKey: string): Promise<Bytes> {
  const key = await crypto.subtle.importKey('raw', fromBase64(manifestKey), 'AES-GCM', false, ['decrypt']);
  const tag = fromBase64(group.authTag);
  const sealed = new Uint8Array(file.length + tag.length);
  sealed.set(file);
  sealed.set(tag, file.length);
  const algorithm = { name: 'AES-GCM', iv: fromBase64(group.iv), tagLength: 128 };
  return new Uint8Array(await crypto.subtle.decrypt(algorithm, key, sealed));
}
