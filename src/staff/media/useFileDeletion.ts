/*
 * Runs the deletion of one file, from the question to the result, for the tile that shows it. The
 * tile passes the state on to its FileViewer, and the source decides which of the two requests is
 * sent.
 */
import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { postAdminSystemFsDelete, postAdminSystemFtpDelete } from '#core/rest/staff/adminFiles.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { MediaSource } from './mediaFolder.ts';

interface FileDeletionOptions {
  source: MediaSource;
  relativePath: string;
  question: string;
  onDeleted: () => void;
}

/** Asks, deletes the file, and holds the error for its viewer. */
export function useFileDeletion({ source, relativePath, question, onDeleted }: FileDeletionOptions) {
  const [isDeleting, setDeleting] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const remove = async () => {
    // Declining leaves everything as it was, including an earlier error.
    if (!confirm(question)) return;
    setDeleting(true);
    setError(null);
    try {
      const send = source === 'server' ? postAdminSystemFsDelete : postAdminSystemFtpDelete;
      await send(readSessionToken(), relativePath);
      // Reached only when the request succeeded; a rejection skips it, so the viewer stays open
      // with the message.
      onDeleted();
    } catch (failure) {
      setError(messageOf(failure, 'حذف فایل ناموفق بود'));
    }
    // The catch above takes the failure in, so this runs after either outcome and enables the
    // buttons again.
    setDeleting(false);
  };

  return { isDeleting, error, clearError: () => setError(null), remove };
}

export type FileDeletion = ReturnType<typeof useFileDeletion>;
