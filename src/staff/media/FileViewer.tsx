/*
 * Lays out one file in a dialog: buttons to delete and close, a failed deletion's error, the
 * content given as children, and the name with the size below. It keeps no state of its own. The
 * tile that renders it owns the open flag and passes in the result of useFileDeletion, while
 * ContentNotice is what the tiles put among the children until there is content.
 */
import type { ReactNode } from 'react';
import type { MediaEntry } from '#rules/records/staffServer.ts';
import { DialogOverlay } from '#ui/dialogs/DialogOverlay.tsx';
import { ErrorNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { formatBytes } from '../server-tab/metrics/metricTexts.ts';
import type { FileDeletion } from './useFileDeletion.ts';

interface FileViewerProps {
  open: boolean;
  entry: MediaEntry;
  /** Public address of the file; null for a server file. */
  link: string | null;
  /** Shows the name above the content too. */
  hasTitle?: boolean;
  /**
   * Has to be made for the same entry, because the delete button runs its remove, which deletes
   * the path it was created with.
   */
  deletion: FileDeletion;
  /**
   * Only passes on the wish to close; the layer goes away when the owner sets open to false.
   */
  onClose: () => void;
  children: ReactNode;
}

/** A layer with one file, which can be deleted there. */
export function FileViewer({ open, entry, link, hasTitle, deletion, onClose, children }: FileViewerProps) {
  const { error, isDeleting } = deletion;
  // While a deletion is running the overlay gets null in place of the handler, and both header
  // buttons are disabled, so the viewer that would show a failure isn't closed by the user before
  // the answer comes.
  const close = isDeleting ? null : onClose;
  return (
    <DialogOverlay
      open={open}
      label={entry.name}
      onDismiss={close}
      onBackdropClick={close}
      dir="rtl"
      layer="picture"
    >
      <article className="flex max-h-[calc(100*var(--dvh)-2rem)] w-full max-w-2xl flex-col overflow-clip rounded-2xl bg-white text-ink shadow-xl">
        <header className="flex shrink-0 items-center gap-2 p-2">
          <QuietButton
            className="bg-[#ffe0e6]! text-[#be123c]"
            disabled={isDeleting}
            onClick={deletion.remove}
          >
            {isDeleting ? '...' : 'حذف'}
          </QuietButton>
          <bdi className="min-w-0 flex-1 truncate text-center text-sm font-bold">
            {hasTitle && entry.name}
          </bdi>
          <QuietButton disabled={isDeleting} onClick={onClose}>
            بستن
          </QuietButton>
        </header>
        {error && (
          <div className="shrink-0 px-2 pb-2">
            <ErrorNotice text={error} />
          </div>
        )}
        {children}
        <footer dir="ltr" className="shrink-0 p-3 text-center text-xs font-bold break-all text-ink/70">
          {link ? (
            <a
              href={link}
              target="_blank"
              rel="noopener noreferrer"
              className="inline-block py-1 text-deep underline"
            >
              {entry.name}
            </a>
          ) : (
            entry.name
          )}{' '}
          · {formatBytes(entry.size)}
        </footer>
      </article>
    </DialogOverlay>
  );
}

/** In place of a file's content while it is loading, or when that failed. */
export function ContentNotice({ error }: { error: string | null }) {
  // Null stands for loading. A message replaces the loading text and adds the alert role, so that
  // screen readers announce the failure.
  return (
    <p dir="auto" role={error ? 'alert' : undefined} className="px-4 py-16 text-center text-sm font-bold">
      {error ?? 'در حال بارگذاری...'}
    </p>
  );
}
