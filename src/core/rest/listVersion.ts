import type { Part } from '#rules/rest/routes.ts';
import { parseApiResponse, sendApiCall } from './client.ts';

/** A list with its ETag: the server sends it again only when it has changed. */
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

/** Endpoints that support ETags. */
type ListPath = '/admin/users' | '/admin/rooms';
type ItemOf<P extends ListPath> = Part<P, 'GET', 'answer'> extends (infer Item)[] ? Item : never;

/** `etag` belongs to the list that the caller has. */
export async function getListWithEtag<P extends ListPath>(
  path: P,
  token: string,
  etag: string | null,
): Promise<EtagList<ItemOf<P>>> {
  const response = await sendApiCall<ListPath, 'GET'>('GET', path, {
    query: { etag: etag || undefined },
    token,
    headers: etag ? { 'If-None-Match': `"${etag}"` } : undefined,
  });
  const version = readListVersion(response.headers) ?? etag;
  if (response.status === 304) return { items: [], etag: version, notModified: true };
  return { items: await parseApiResponse(response), etag: version, notModified: false };
}
