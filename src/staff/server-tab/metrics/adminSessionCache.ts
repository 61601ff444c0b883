/*
 * Keeps staff data in a module-level map, so it survives switching tabs but not a page reload.
 */
import type { SystemMetrics } from '#rules/records/staffServer.ts';

interface CachedData {
  'admin:capacity-hardware': SystemMetrics;
}

export const adminCacheKeys = { capacityHardware: 'admin:capacity-hardware' } as const;

/** Staff data that stay until the page is reloaded. */
const adminSessionCache = new Map<
  keyof CachedData,
  { data: CachedData[keyof CachedData]; fetchedAt: number }
>();

/**
 * Gives null until something is written, and afterwards the stored object itself, not a copy.
 */
export const readAdminCache = <Key extends keyof CachedData>(key: Key): CachedData[Key] | null =>
  adminSessionCache.get(key)?.data ?? null;

export function writeAdminCache<Key extends keyof CachedData>(key: Key, data: CachedData[Key]) {
  adminSessionCache.set(key, { data, fetchedAt: Date.now() });
}
