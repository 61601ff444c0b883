import type { MediaListing } from '../../records/staffServer.ts';

export interface AdminFileRoutes {
  /** Files on the upload host; without a path the root. */
  '/admin/system/ftp-browse': { GET: { query: { path?: string }; answer: MediaListing } };
  '/admin/system/ftp-delete': { POST: { body: { path: string }; answer: object } };
  /** Media files on the server itself. */
  '/admin/system/fs-browse': { GET: { query: { path?: string }; answer: MediaListing } };
  '/admin/system/fs-delete': { POST: { body: { path: string }; answer: object } };
  /** Returns the file itself. */
  '/admin/system/fs-content': { GET: { query: { path: string } } };
}
