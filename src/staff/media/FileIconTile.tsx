/*
 * Shows an icon with the file name under it, filling the tile around it. A video gets the film
 * drawing and any other type the document one, so a picture that can't be shown also appears as a
 * document.
 */
import type { MediaEntry } from '#rules/records/staffServer.ts';
import { FileIcon } from './FileIcon.tsx';

/** The face of a tile without a picture. */
export function FileIconTile({ entry }: { entry: MediaEntry }) {
  return (
    <span className="flex size-full flex-col items-center gap-1 bg-white px-1 pt-2">
      <FileIcon kind={entry.type === 'video' ? 'film' : 'document'} className="size-7" />
      <bdi className="line-clamp-3 text-center text-[10px] leading-3.5 font-bold break-all text-ink/70">
        {entry.name}
      </bdi>
    </span>
  );
}
