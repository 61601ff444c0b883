import { callApi, parseApiResponse, sendApiCall } from '../client.ts';

const folderQuery = (path: string) => ({ path: path || undefined });

/** Files on the upload host; the empty path is the root. */
export const getAdminSystemFtpBrowse = (token: string, path = '') =>
  callApi('GET', '/admin/system/ftp-browse', { token, query: folderQuery(path) });

export const postAdminSystemFtpDelete = (token: string, path: string) =>
  callApi('POST', '/admin/system/ftp-delete', { token, body: { path } });

/** Media files on the server itself. */
export const getAdminSystemFsBrowse = (token: string, path = '') =>
  callApi('GET', '/admin/system/fs-browse', { token, query: folderQuery(path) });

export const postAdminSystemFsDelete = (token: string, path: string) =>
  callApi('POST', '/admin/system/fs-delete', { token, body: { path } });

async function fetchServerFile(token: string, path: string): Promise<Response> {
  const response = await sendApiCall('GET', '/admin/system/fs-content', { token, query: { path } });
  if (!response.ok) await parseApiResponse(response);
  return response;
}

/** The caller must revoke the object URL when the file is no longer shown. */
export const getAdminSystemFsContentObjectUrl = async (token: string, path: string) =>
  URL.createObjectURL(await (await fetchServerFile(token, path)).blob());

export const getAdminSystemFsContentText = async (token: string, path: string) =>
  (await fetchServerFile(token, path)).text();
