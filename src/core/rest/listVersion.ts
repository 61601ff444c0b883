import { parseApiResponse, sendApiCall } from './client.ts';
import { withQuery } from './path.ts';

/** A list that the server sends again only when it has changed. */
export interface EtagList<Item> {
  items: Item[];
  etag: string | null;
  notModified: boolean;
}

function readListVersion(headers: Headers): string | null {
  const header = headers.get('ETag') ?? headers.get('x-list-etag') ?? '';
  return (
    header
      .replace(/^\s*W\//, '')
      .replaceAll('"', '')
      .trim() || null
  );
}

/** `etag` is the version of the list that the caller holds. */
export async function getListWithEtag<Item>(
  path: string,
  token: string,
  etag: string | null,
): Promise<EtagList<Item>> {
  const response = await sendApiCall('GET', withQuery(path, { etag: etag || undefined }), {
    token,
    headers: etag ? { 'If-None-Match': `"${etag}"` } : undefined,
  });
  const version = readListVersion(response.headers) ?? etag;
  if (response.status === 304) return { items: [], etag: version, notModified: true };
  return { items: await parseApiResponse<Item[]>(response), etag: version, notModified: false };
}
