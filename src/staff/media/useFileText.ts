import { useEffect, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getAdminSystemFsContentText } from '#core/rest/staff/adminServer.ts';
import type { MediaEntry } from '#rules/records/staffServer.ts';

const failureText = 'دریافت محتوای فایل ناموفق بود';

async function fetchText(url: string): Promise<string> {
  const response = await fetch(url, { credentials: 'omit' });
  if (!response.ok) throw new Error(failureText);
  return response.text();
}

/** Text of a file, fetched when its preview opens. Files without a URL are the server's own. */
export function useFileText(token: string, { relativePath, url }: MediaEntry) {
  const [state, setState] = useState<{ text: string | null; error: string | null }>({
    text: null,
    error: null,
  });
  useEffect(() => {
    let isWanted = true;
    const loading = url ? fetchText(url) : getAdminSystemFsContentText(token, relativePath);
    loading.then(
      (text) => isWanted && setState({ text, error: null }),
      (failure) => isWanted && setState({ text: null, error: messageOf(failure, failureText) }),
    );
    return () => {
      isWanted = false;
    };
  }, [token, relativePath, url]);
  return state;
}
