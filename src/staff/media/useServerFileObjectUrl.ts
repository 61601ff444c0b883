/*
 * Fetches a server file with the session token and offers it as an object URL for use in media
 * elements. The effect owns that URL: it is revoked when the path changes, the hook is disabled or
 * the component unmounts, so callers must not keep it beyond that.
 */
import { useEffect, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getAdminSystemFsContentObjectUrl } from '#core/rest/staff/adminFiles.ts';
import { readSessionToken } from '#core/session/store.ts';

const nothing = { objectUrl: null, loading: false, error: null };

/** A server file as an object URL, which lasts as long as it is enabled. */
export function useServerFileObjectUrl(path: string, enabled: boolean) {
  const [state, setState] = useState<{ objectUrl: string | null; loading: boolean; error: string | null }>(
    nothing,
  );

  useEffect(() => {
    if (!enabled) return;
    let isWanted = true;
    let created: string | null = null;
    setState({ ...nothing, loading: true });
    getAdminSystemFsContentObjectUrl(readSessionToken(), path).then(
      (objectUrl) => {
        // The answer came after the cleanup, which found nothing to revoke, so the URL has to be
        // released here or its data would stay in memory.
        if (!isWanted) return URL.revokeObjectURL(objectUrl);
        created = objectUrl;
        setState({ ...nothing, objectUrl });
      },
      (failure) => {
        if (isWanted) setState({ ...nothing, error: messageOf(failure, 'بارگذاری فایل ناموفق بود') });
      },
    );
    return () => {
      isWanted = false;
      if (created) URL.revokeObjectURL(created);
      // Clears the address along with revoking it, since an element still pointing to it could no
      // longer load.
      setState(nothing);
    };
  }, [path, enabled]);

  return state;
}
