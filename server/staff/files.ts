/*
 * Gives staff two stores of files to browse, both built on browsedFolder, which does the work on
 * the disk. The store of uploads adds public addresses, marks pictures that are in use and keeps
 * profiles and records in step when a file is deleted. The store of server files has none of that.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { MediaEntry, MediaListing } from '#rules/records/staffServer.ts';
import type { ServerContext } from '../context.ts';
import { browsedFolder } from '../files/browsedFolder.ts';
import { storedUploadUrl, uploadPathOf, uploadsPath } from '../files/origin.ts';
import { deletePicture } from '../players/pictures.ts';
import type { User } from '../store/accounts.ts';
import { refuseUnlessAbove } from './rights.ts';

/** Uploaded files, which anybody can read by their URL. */
export function uploadedFiles(context: ServerContext) {
  const { store, uploads } = context;
  const folder = browsedFolder(uploads.folder);

  /** Paths of all pictures that someone has in his profile. */
  function findProfilePictures(): Set<string | null> {
    // Gathered once for each listing, so that thousands of entries don't each go through all
    // users.
    const used = new Set<string | null>();
    for (const { avatarUrl } of store.users.all()) {
      for (const url of avatarUrl?.split(',') ?? []) used.add(uploadPathOf(url));
    }
    return used;
  }

  return {
    async list(path: string, origin: string): Promise<MediaListing> {
      const listed = await folder.list(path);
      const used = findProfilePictures();
      const entries = listed.map((entry): MediaEntry => {
        const isFolder = entry.type === 'directory';
        // Each part is encoded by itself so that the slashes stay: 'notes/day 1.txt' becomes
        // 'notes/day%201.txt'.
        const address = entry.relativePath.split('/').map(encodeURIComponent).join('/');
        return {
          ...entry,
          url: isFolder ? null : storedUploadUrl(address),
          usedInProfile: used.has(entry.relativePath),
        };
      });
      return { path, root: 'Nuvaro', publicBaseUrl: origin + uploadsPath.slice(0, -1), entries };
    },

    async remove(path: string, actor: Readonly<User>) {
      const upload = store.uploads.get(path);
      const owner = store.users.get(upload?.ownerId ?? '');
      const isPicture = upload?.purpose === 'avatar';
      // Deleting the picture changes its owner's profile.
      if (isPicture && owner) refuseUnlessAbove(actor, owner);
      // Comes after the check of rights, as the file can't be brought back, and before the
      // records: if it throws, profile and upload stay as they were.
      folder.remove(path);
      if (isPicture) await deletePicture(context, upload);
      else if (upload) await uploads.remove(upload);
    },
  };
}

/** A folder of its own for files that staff share, apart from the database and the keys beside it. */
export function serverFiles(dataFolder: string) {
  const root = join(dataFolder, 'files');
  mkdirSync(root, { recursive: true });
  const folder = browsedFolder(root);
  return {
    ...folder,
    // Takes the place of the list that the spread brings in, adding the fields a listing needs;
    // the other methods pass through unchanged.
    async list(path: string, origin: string): Promise<MediaListing> {
      const entries = await folder.list(path);
      return {
        path,
        root: '',
        publicBaseUrl: origin,
        entries: entries.map((entry) => ({ ...entry, url: null, usedInProfile: false })),
      };
    },
  };
}
