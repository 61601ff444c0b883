/*
 * Requests the server's metrics on mount, then on a timer, and on demand through the returned
 * refresh function. All three go through one loader, whose `kind` decides which busy flag is
 * raised and whether the slow upload size is asked for. The newest answer goes to `metrics`, while
 * `hardware` keeps the one that first filled the admin cache. A flag object for each mount makes
 * answers that arrive after unmounting go unused.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getAdminSystemMetrics } from '#core/rest/staff/adminServer.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { SystemMetrics } from '#rules/records/staffServer.ts';
import { adminCacheKeys, readAdminCache, writeAdminCache } from './adminSessionCache.ts';

const metricsPollMs = 30_000;

type LoadKind = 'first' | 'poll' | 'refresh';

/** The server's state, requested again every 30 seconds. */
export function useServerMetrics() {
  const [metrics, setMetrics] = useState<SystemMetrics | null>(null);
  /** The first sample since the page was loaded. */
  const [hardware, setHardware] = useState(() => readAdminCache(adminCacheKeys.capacityHardware));
  const [isFirstLoad, setFirstLoad] = useState(true);
  const [isRefreshing, setRefreshing] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const mount = useRef({ isCurrent: true });

  const loadServerMetrics = async (kind: LoadKind) => {
    // Taken before the await, so a request checks the flag of the mount it started under, even if
    // a later mount has since replaced the ref's object.
    const { current } = mount;
    const setBusy = kind === 'first' ? setFirstLoad : setRefreshing;
    setBusy(true);
    setError(null);
    try {
      // The size of the uploads takes long to measure; a poll keeps the last one.
      const next = await getAdminSystemMetrics(readSessionToken(), { includeFtp: kind !== 'poll' });
      if (!current.isCurrent) return;
      // A poll's answer without `ftp` takes over the held one, so the upload size does not vanish
      // between full loads.
      setMetrics((held) => (kind === 'poll' && !next.ftp && held?.ftp ? { ...next, ftp: held.ftp } : next));
      // Written only while the cache is empty, so later samples leave the first one in place.
      if (!readAdminCache(adminCacheKeys.capacityHardware)) {
        writeAdminCache(adminCacheKeys.capacityHardware, next);
        setHardware(next);
      }
    } catch (failure) {
      if (!current.isCurrent) return;
      setError(messageOf(failure, 'دریافت وضعیت سرور ناموفق بود'));
    }
    setFirstLoad(false);
    setRefreshing(false);
  };

  // As an effect event the loader can be called from the effect without being a dependency, so the
  // interval is not restarted on each render.
  const onLoad = useEffectEvent(loadServerMetrics);
  useEffect(() => {
    const current = { isCurrent: true };
    mount.current = current;
    void onLoad('first');
    const timer = setInterval(() => void onLoad('poll'), metricsPollMs);
    return () => {
      current.isCurrent = false;
      clearInterval(timer);
    };
  }, []);

  return {
    metrics,
    hardware,
    isFirstLoad,
    isRefreshing,
    error,
    refreshServerMetrics: () => loadServerMetrics('refresh'),
  };
}

export type ServerMetrics = ReturnType<typeof useServerMetrics>;
