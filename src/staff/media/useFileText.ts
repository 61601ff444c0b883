import { getAdminSystemFsContentText } from '#core/rest/staff/adminFiles.ts';
import type { MediaEntry } from '#rules/records/staffServer.ts';
import { useStaffData } from '../lists/useStaffData.ts';

const failureText = 'دریافت محتوای فایل ناموفق بود';

async function fetchText(url: string): Promise<string> {
  const response = await fetch(url, { credentials: 'omit' });
  if (!response.ok) throw new Error(failureText);
  return response.text();
}

/** Text of a file, fetched when its preview opens. Files without a URL are the server's own. */
export const useFileText = ({ relativePath, url }: MediaEntry) =>
  useStaffData({
    queryKey: ['admin-file-text', url, relativePath],
    load: (token) => (url ? fetchText(url) : getAdminSystemFsContentText(token, relativePath)),
    fallbackError: failureText,
  });
