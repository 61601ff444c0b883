import type { MediaEntry } from '#rules/records/staffServer.ts';

/** "ftp" is the upload host, "server" the server's own folder. */
export type MediaSource = 'ftp' | 'server';
export type FilePreviewKind = 'text' | 'audio' | 'other';

/** Pictures and videos added per step. */
export const mediaPageSize = 50;

const profileFolder = 'profile_upload';

export const partsOf = (path: string): string[] => path.split('/').filter(Boolean);
export const parentPath = (path: string): string => partsOf(path).slice(0, -1).join('/');

/** Only here the server's mark of profile pictures means something. */
export const isProfileFolder = (path: string) =>
  path === profileFolder || path.startsWith(`${profileFolder}/`);

export function filePreviewKind(name: string): FilePreviewKind {
  if (/\.(txt|log|json|csv|md)$/i.test(name)) return 'text';
  return /\.(mp3|wav|ogg|m4a)$/i.test(name) ? 'audio' : 'other';
}

const names = new Intl.Collator('en');
const timeOf = ({ modifiedAt }: MediaEntry) => (modifiedAt && Date.parse(modifiedAt)) || 0;

/** Pictures and videos together, the latest first; folders and other files as the server sent them. */
export function sortEntries(entries: readonly MediaEntry[]) {
  const ofType = (...types: MediaEntry['type'][]) => entries.filter(({ type }) => types.includes(type));
  return {
    folders: ofType('directory'),
    media: ofType('image', 'video').sort(
      (one, other) => timeOf(other) - timeOf(one) || names.compare(other.name, one.name),
    ),
    others: ofType('file'),
  };
}
