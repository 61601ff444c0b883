/*
 * Shows a file that is no picture or video as a row with icon, name and size, and opens it in a
 * FileViewer. The ending of the name alone decides between text, audio and no preview. Each
 * preview prefers the entry's URL and otherwise falls back on the server's own content or, with no
 * preview, on the bare path. Deleting works as in the media tiles: close the viewer, then have the
 * folder load again.
 */
import { useState } from 'react';
import type { MediaEntry } from '#rules/records/staffServer.ts';
import { formatBytes } from '../server-tab/metrics/metricTexts.ts';
import { FileIcon } from './FileIcon.tsx';
import { ContentNotice, FileViewer } from './FileViewer.tsx';
import { filePreviewKind, type MediaSource } from './mediaFolder.ts';
import { useFileDeletion } from './useFileDeletion.ts';
import { useFileText } from './useFileText.ts';
import { useServerFileObjectUrl } from './useServerFileObjectUrl.ts';

interface OtherFileTileProps {
  entry: MediaEntry;
  source: MediaSource;
  onDeleted: () => void;
}

/** A file that is neither picture nor video; texts and sounds have a preview. */
export function OtherFileTile({ entry, source, onDeleted }: OtherFileTileProps) {
  const [isOpen, setOpen] = useState(false);
  // Judged by the last ending only and regardless of case: "a.M4A" is audio, but "a.txt.zip" has
  // no preview.
  const kind = filePreviewKind(entry.name);
  const deletion = useFileDeletion({
    source,
    relativePath: entry.relativePath,
    question: `فایل «${entry.name}» حذف شود؟`,
    // Closing comes before the refresh, as the tile itself may vanish with the new listing.
    onDeleted: () => {
      setOpen(false);
      onDeleted();
    },
  });
  // Without a URL an FTP file could be neither linked nor previewed, while a server file is read
  // by its path. The check follows the hooks so that their order never changes.
  if (source === 'ftp' && !entry.url) return null;

  return (
    <>
      <button
        type="button"
        className="flex items-center gap-2 rounded-xl bg-white px-2.5 py-1 text-start active:bg-[#d5dfec]"
        onClick={() => {
          // Drops the message of an earlier failed deletion, which would otherwise greet the user
          // on reopening.
          deletion.clearError();
          setOpen(true);
        }}
      >
        <FileIcon kind={kind === 'audio' ? 'note' : 'document'} />
        <span className="min-w-0 flex-1">
          <bdi className="line-clamp-2 text-[13px] leading-4 font-bold break-all">{entry.name}</bdi>
          <bdi dir="ltr" className="block text-xs font-bold text-ink/70">
            {formatBytes(entry.size)}
          </bdi>
        </span>
      </button>
      <FileViewer
        open={isOpen}
        entry={entry}
        link={entry.url}
        hasTitle
        deletion={deletion}
        onClose={() => setOpen(false)}
      >
        <div className="min-h-0 overflow-auto overscroll-contain bg-[#e9eff7]">
          {kind === 'text' && <TextPreview entry={entry} />}
          {kind === 'audio' && <AudioPreview entry={entry} />}
          {kind === 'other' && <NoPreview entry={entry} />}
        </div>
      </FileViewer>
    </>
  );
}

interface PreviewProps {
  entry: MediaEntry;
}

function TextPreview({ entry }: PreviewProps) {
  const { data: text, error } = useFileText(entry);
  // Compared with undefined rather than tested for truth, because an empty file gives an empty
  // string and must not look as if it were still loading.
  if (text === undefined) return <ContentNotice error={error} />;
  return (
    <pre dir="auto" className="p-3 font-mono text-xs leading-5 break-words whitespace-pre-wrap select-text">
      {text}
    </pre>
  );
}

function AudioPreview({ entry }: PreviewProps) {
  // The hook can't be called conditionally, so it is always called and merely switched off when
  // the entry has a URL of its own.
  const file = useServerFileObjectUrl(entry.relativePath, entry.url === null);
  // At most one of the two is set: with a URL the hook stays idle, and without one the address is
  // null until the content has arrived, which shows the notice instead of the player.
  const address = entry.url ?? file.objectUrl;
  return (
    <div className="flex flex-col items-center gap-4 px-4 py-8">
      <FileIcon kind="note" className="size-20" />
      {address ? (
        <audio src={address} controls autoPlay className="w-full" />
      ) : (
        <ContentNotice error={file.error} />
      )}
    </div>
  );
}

function NoPreview({ entry }: { entry: MediaEntry }) {
  // The file can still be opened in a new tab if it has a URL; otherwise its path is given as
  // text, to tell where it lies.
  return (
    <div className="flex flex-col items-center gap-3 px-4 py-12 text-center text-sm font-bold">
      <p>پیش‌نمایش برای این نوع فایل در دسترس نیست.</p>
      {entry.url ? (
        <a href={entry.url} target="_blank" rel="noopener noreferrer" className="p-2 text-deep underline">
          باز کردن فایل
        </a>
      ) : (
        <bdi dir="ltr" className="break-all text-ink/70">
          {entry.relativePath}
        </bdi>
      )}
    </div>
  );
}
