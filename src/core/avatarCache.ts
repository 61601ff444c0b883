/*
 * Turns a picture's URL into an object URL by asking the set of missing pictures, memory, Cache
 * Storage and the network, in that order. Simultaneous requests for one URL share a single load. A
 * picture that is already held is returned at once, and a HEAD request in the background finds out
 * whether it was deleted. The maps below last until the page is reloaded, while Cache Storage
 * outlives it. An object URL works only as long as its entry stays in memory, so ask again instead
 * of keeping one.
 */
import type { UserReference } from '#rules/records/ids.ts';

/* Caches the bytes of uploaded pictures, so that an image element can show them in its first frame, and remembers
   which pictures the server has deleted. The content of an upload URL never changes, so each is fetched once. */

interface AvatarCacheEntry {
  /** Revoked when the entry is removed. */
  objectUrl: string;
  fingerprint: string;
  /** Milliseconds since the epoch. */
  lastUsedAt: number;
}

/**
 * `missing` is remembered and answered without a request from then on; `unavailable` is not, so
 * the next call tries again.
 */
export type AvatarResolveResult =
  { status: 'ok'; displayUrl: string } | { status: 'missing' } | { status: 'unavailable' };

interface ResolveOptions {
  /** Checks in the background whether the picture still exists on the server. */
  revalidate?: boolean;
  /**
   * Can run after the promise has already resolved with `ok`, when the background check finds the
   * picture gone.
   */
  onMissing?: () => void;
}

interface AvatarBytes {
  buffer: ArrayBuffer;
  mime: string;
}

const storeName = 'nuvaro-avatars-v1';
/**
 * Counts pictures, not bytes.
 */
const memoryLimit = 200;
const revalidationPauseMs = 15_000;
const defaultMime = 'image/jpeg';

const memory = new Map<string, AvatarCacheEntry>();
const pending = new Map<string, Promise<AvatarResolveResult>>();
/**
 * When each picture was last downloaded or its latest check began.
 */
const revalidatedAt = new Map<string, number>();
const knownMissing = new Set<string>();
const lastUrlOfUser = new Map<UserReference, string>();

/** Cheap fingerprint of the content, from at most 64 bytes. */
function avatarFingerprint(buffer: ArrayBuffer): string {
  const bytes = new Uint8Array(buffer);
  const { length } = bytes;
  // The minimum of 1 keeps the loop below moving for fewer than 32 bytes. With 1000 bytes the step
  // is 31: 33 samples from offset 0 to 992, then the last byte.
  const step = Math.max(1, Math.floor(length / 32));
  let hash = length >>> 0;
  const take = (byte: number) => {
    hash = (Math.imul(hash, 31) + byte) >>> 0;
  };
  for (let at = 0; at < length; at += step) take(bytes[at]!);
  if (length > 0) take(bytes[length - 1]!);
  return `${length}:${hash.toString(16)}`;
}

async function openStore(): Promise<Cache | null> {
  try {
    // The `await` keeps a rejection inside this `try`; a browser without `caches` ends up in the
    // same branch.
    return await caches.open(storeName);
  } catch {
    return null;
  }
}

async function readStored(url: string): Promise<AvatarBytes | null> {
  try {
    const response = await (await openStore())?.match(url);
    if (!response?.ok) return null;
    const buffer = await response.arrayBuffer();
    return buffer.byteLength > 0
      ? { buffer, mime: response.headers.get('Content-Type') ?? defaultMime }
      : null;
  } catch {
    return null;
  }
}

async function writeStored(url: string, buffer: ArrayBuffer, mime: string) {
  // `readStored` takes the type of the picture from this header.
  const headers = { 'Content-Type': mime, 'Cache-Control': 'public, max-age=31536000, immutable' };
  try {
    await (await openStore())?.put(url, new Response(buffer, { headers }));
  } catch {
    // Without free storage the picture is shown from memory.
  }
}

async function deleteStored(url: string) {
  try {
    await (await openStore())?.delete(url);
  } catch {
    // The picture still counts as missing until the page is reloaded.
  }
}

/**
 * Revoking lets the browser free the bytes, which would otherwise stay in memory until the page
 * goes.
 */
function dropEntry(url: string) {
  const entry = memory.get(url);
  if (entry) URL.revokeObjectURL(entry.objectUrl);
  memory.delete(url);
}

function touchEntry(url: string, entry: AvatarCacheEntry): string {
  entry.lastUsedAt = Date.now();
  memory.set(url, entry);
  // A call adds at most one entry, so removing one is enough to get back to the limit.
  if (memory.size > memoryLimit) {
    let oldest = url;
    let oldestUse = Number.POSITIVE_INFINITY;
    for (const [candidate, { lastUsedAt }] of memory) {
      if (lastUsedAt < oldestUse) [oldest, oldestUse] = [candidate, lastUsedAt];
    }
    // Keeps the entry whose URL is about to be returned, even if the device's clock was set back
    // and it looks the oldest.
    if (oldest !== url) dropEntry(oldest);
  }
  return entry.objectUrl;
}

function holdBytes(url: string, buffer: ArrayBuffer, mime: string): string {
  const fingerprint = avatarFingerprint(buffer);
  const held = memory.get(url);
  // The same bytes keep their object URL, so images that already use it are not disturbed.
  if (held?.fingerprint === fingerprint) return touchEntry(url, held);
  dropEntry(url);
  const objectUrl = URL.createObjectURL(new Blob([buffer], { type: mime }));
  return touchEntry(url, { objectUrl, fingerprint, lastUsedAt: 0 });
}

/**
 * Everything before the `await` runs synchronously, so callers that do not wait still find the
 * picture missing at once.
 */
async function markAvatarMissing(url: string) {
  knownMissing.add(url);
  revalidatedAt.delete(url);
  dropEntry(url);
  await deleteStored(url);
}

const requestInit: RequestInit = { mode: 'cors', credentials: 'omit', cache: 'no-cache' };

async function fetchAvatarBytes(url: string): Promise<AvatarBytes | 'missing' | 'transient'> {
  try {
    const response = await fetch(url, requestInit);
    if (response.status === 404) return 'missing';
    const mime = response.headers.get('Content-Type') ?? defaultMime;
    // An error page or a JSON answer can arrive with status 200 and must not be stored as a
    // picture.
    if (!response.ok || /json|text\/html/i.test(mime)) return 'transient';
    const buffer = await response.arrayBuffer();
    return buffer.byteLength > 0 ? { buffer, mime } : 'transient';
  } catch {
    return 'transient';
  }
}

/**
 * A failed request counts as not deleted, so a lost connection does not throw away a held picture.
 */
async function isDeletedOnServer(url: string): Promise<boolean> {
  try {
    const { status } = await fetch(url, { ...requestInit, method: 'HEAD' });
    return status === 404 || status === 410;
  } catch {
    return false;
  }
}

async function revalidateAvatarUrl(url: string, onMissing?: () => void) {
  if (Date.now() - (revalidatedAt.get(url) ?? Number.NEGATIVE_INFINITY) < revalidationPauseMs) return;
  // Set before the request, so that calls made meanwhile do not send another. A check that fails
  // also uses up the pause.
  revalidatedAt.set(url, Date.now());
  if (!(await isDeletedOnServer(url))) return;
  void markAvatarMissing(url);
  onMissing?.();
}

async function loadAvatar(
  url: string,
  { revalidate, onMissing }: ResolveOptions,
): Promise<AvatarResolveResult> {
  const stored = await readStored(url);
  // The picture may have been marked as missing while the store was being read; holding its bytes
  // now would bring it back.
  if (knownMissing.has(url)) return { status: 'missing' };
  if (stored) {
    if (revalidate !== false) void revalidateAvatarUrl(url, onMissing);
    return { status: 'ok', displayUrl: holdBytes(url, stored.buffer, stored.mime) };
  }
  const outcome = await fetchAvatarBytes(url);
  if (outcome === 'transient') return { status: 'unavailable' };
  if (outcome === 'missing') {
    void markAvatarMissing(url);
    onMissing?.();
    return { status: 'missing' };
  }
  knownMissing.delete(url);
  // A finished download proves that the picture exists, so the first check can wait for the full
  // pause.
  revalidatedAt.set(url, Date.now());
  void writeStored(url, outcome.buffer, outcome.mime);
  return { status: 'ok', displayUrl: holdBytes(url, outcome.buffer, outcome.mime) };
}

export function resolveAvatarDisplayUrl(
  url: string,
  options: ResolveOptions = {},
): Promise<AvatarResolveResult> {
  if (knownMissing.has(url)) {
    options.onMissing?.();
    return Promise.resolve({ status: 'missing' });
  }
  const entry = memory.get(url);
  if (entry) {
    if (options.revalidate !== false) void revalidateAvatarUrl(url, options.onMissing);
    return Promise.resolve({ status: 'ok', displayUrl: touchEntry(url, entry) });
  }
  let resolution = pending.get(url);
  if (!resolution) {
    // Removed after every outcome, so that a later call can try again after `unavailable`.
    resolution = loadAvatar(url, options).finally(() => pending.delete(url));
    pending.set(url, resolution);
  }
  return resolution;
}

/** Synchronous: looks in memory only. */
export function peekCachedAvatarUrl(url: string): string | null {
  // A look counts as a use and protects the picture from being dropped.
  const entry = knownMissing.has(url) ? undefined : memory.get(url);
  return entry ? touchEntry(url, entry) : null;
}

export const isAvatarUrlKnownMissing = (url: string): boolean => knownMissing.has(url);

/** For a picture that was just deleted. */
export async function invalidateAvatarImageCache(url: string): Promise<void> {
  if (url) await markAvatarMissing(url);
}

export function peekLastAvatarUrlForUser(userId: UserReference): string | null {
  const url = lastUrlOfUser.get(userId);
  return url && !knownMissing.has(url) ? url : null;
}

export function rememberAvatarUrlForUser(userId: UserReference, url: string) {
  if (userId && url) lastUrlOfUser.set(userId, url);
}
