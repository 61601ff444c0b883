/** Server data cached for this tab, so that a page can show something before the first response. */
interface SessionCacheEntry<T> {
  value: T;
  /** Milliseconds since the epoch. */
  savedAt: number;
}

const sessionCacheKey = (namespace: string, key: string) => `nuvaro:cache:${namespace}:${key}`;

export function readSessionCacheEntry<T>(namespace: string, key: string): SessionCacheEntry<T> | null {
  try {
    const text = sessionStorage.getItem(sessionCacheKey(namespace, key));
    const entry: SessionCacheEntry<T> | null = text ? JSON.parse(text) : null;
    return typeof entry?.savedAt === 'number' ? entry : null;
  } catch {
    return null;
  }
}

export function readSessionCache<T>(namespace: string, key: string, greatestAgeMs: number): T | null {
  const entry = readSessionCacheEntry<T>(namespace, key);
  return entry && Date.now() - entry.savedAt <= greatestAgeMs ? entry.value : null;
}

export function writeSessionCache(namespace: string, key: string, value: unknown) {
  try {
    const entry: SessionCacheEntry<unknown> = { value, savedAt: Date.now() };
    sessionStorage.setItem(sessionCacheKey(namespace, key), JSON.stringify(entry));
  } catch {
    // Storage is full or blocked: the next page waits for the server.
  }
}

export function removeSessionCache(namespace: string, key: string) {
  try {
    sessionStorage.removeItem(sessionCacheKey(namespace, key));
  } catch {
    // Inaccessible storage has no entry to remove.
  }
}
