/*
 * Loads folder listings of one store and keeps what the view needs to draw them. Opening,
 * refreshing and retrying all go through load, which numbers its requests so that a slow answer
 * can't replace a newer one. The source is read for the first load only at mount, so a caller that
 * switches stores has to mount the hook anew, as MediaBrowser does with its key.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getAdminSystemFsBrowse, getAdminSystemFtpBrowse } from '#core/rest/staff/adminFiles.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { MediaListing } from '#rules/records/staffServer.ts';
import { type MediaSource, mediaPageSize } from './mediaFolder.ts';

const stores = {
  ftp: { browse: getAdminSystemFtpBrowse, failure: 'دریافت لیست فایل‌های FTP ناموفق بود' },
  server: { browse: getAdminSystemFsBrowse, failure: 'دریافت لیست فایل‌های سرور ناموفق بود' },
};

/** The folder of one file store that is being looked at, from its root on. */
export function useMediaFolder(source: MediaSource) {
  const [listing, setListing] = useState<MediaListing | null>(null);
  const [activity, setActivity] = useState<'first' | 'refresh' | null>('first');
  const [error, setError] = useState<string | null>(null);
  const [shownCount, setShownCount] = useState(mediaPageSize);
  /** Of several listings under way only the last one counts. */
  const lastRequest = useRef(0);
  // Taken from the listing that arrived, not from the one asked for: if opening "a/b" fails, the
  // path still fits the folder on screen, and refresh loads that one. Before the first listing it
  // is empty, so retry starts at the root.
  const path = listing?.path ?? '';

  const load = async (wanted: string, kind: 'first' | 'refresh') => {
    lastRequest.current += 1;
    const request = lastRequest.current;
    // With requests 1 and 2 under way, the answer to 1 compares 1 with 2 and changes neither
    // listing, error nor activity.
    const isLast = () => request === lastRequest.current;
    setActivity(kind);
    setError(null);
    try {
      const loaded = await stores[source].browse(readSessionToken(), wanted);
      if (isLast()) setListing(loaded);
    } catch (failure) {
      if (isLast()) setError(messageOf(failure, stores[source].failure));
    }
    if (isLast()) setActivity(null);
  };

  const start = useEffectEvent(() => load('', 'first'));
  useEffect(() => {
    void start();
    return () => {
      // Makes the request under way count as outdated, so that its answer sets no state after
      // unmounting.
      lastRequest.current += 1;
    };
  }, []);

  return {
    listing,
    path,
    error,
    isRefreshing: activity === 'refresh',
    isFirstLoad: activity === 'first',
    shownCount,
    // The cap keeps the count from passing the total: of 120, it goes from 50 to 100 and then to
    // 120.
    showMore: (total: number) => setShownCount((count) => Math.min(total, count + mediaPageSize)),
    // Another folder starts with one page again, unlike refresh, which keeps the count.
    open(wanted: string) {
      setShownCount(mediaPageSize);
      void load(wanted, 'refresh');
    },
    refresh: () => void load(path, 'refresh'),
    retry: () => void load(path, 'first'),
  };
}
