/*
 * Renders a folder as a button with its icon and name. It doesn't load anything itself: a tap
 * hands the entry's relative path to the owner, which decides what to open.
 */
import type { MediaEntry } from '#rules/records/staffServer.ts';
import { FileIcon } from './FileIcon.tsx';

interface FolderTileProps {
  entry: MediaEntry;
  onOpen: (relativePath: string) => void;
}

export function FolderTile({ entry, onOpen }: FolderTileProps) {
  return (
    <button
      type="button"
      className="flex items-center gap-2 rounded-xl bg-white px-2.5 py-1.5 text-start active:bg-[#d5dfec]"
      onClick={() => onOpen(entry.relativePath)}
    >
      <FileIcon kind="folder" />
      <bdi className="line-clamp-2 min-w-0 flex-1 text-sm font-bold break-all">{entry.name}</bdi>
    </button>
  );
}
