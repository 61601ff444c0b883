/*
 * Loads the PNG of one item and shows it with a download link. The effect turns the loaded blob
 * into an object URL in state; until there is one, a status line tells loading from failure. A
 * change of either source value starts the load again.
 */
import { useEffect, useState } from 'react';
import { loadPreviewPng } from './previewPng.ts';
import type { ItemPreviewSubject } from './previewSubjects.ts';
import './previews.css';

/** Offers the picture of a chess set for download. */
export function ItemPreviewExport({ subject }: { subject: ItemPreviewSubject }) {
  const { fileName, name, previewAssetId, previewUrl } = subject;
  const [pictureUrl, setPictureUrl] = useState<string | null>(null);
  const [hasFailed, setFailed] = useState(false);

  useEffect(() => {
    const controller = new AbortController();
    const { signal } = controller;
    // Kept in the effect's closure, so the cleanup of a run revokes the URL which that same run
    // made.
    let objectUrl: string | null = null;
    setPictureUrl(null);
    setFailed(false);
    loadPreviewPng({ previewAssetId, previewUrl }, signal)
      .then((picture) => {
        // A load may finish after the cleanup has run; an object URL made then would not be
        // revoked and would hold its blob in memory.
        if (signal.aborted) return;
        objectUrl = URL.createObjectURL(picture);
        setPictureUrl(objectUrl);
      })
      .catch(() => !signal.aborted && setFailed(true));
    return () => {
      controller.abort();
      if (objectUrl) URL.revokeObjectURL(objectUrl);
    };
  }, [previewAssetId, previewUrl]);

  return (
    <section className="flex flex-col items-center gap-3 rounded-xl bg-white p-3">
      <h2 className="text-lg font-bold">{name}</h2>
      {pictureUrl ? (
        <>
          <a
            href={pictureUrl}
            download={fileName}
            className="grid min-h-11 place-items-center rounded-xl bg-ink px-5 text-sm font-bold text-white active:bg-ink/85"
          >
            ذخیره PNG
          </a>
          <img
            src={pictureUrl}
            alt={name}
            draggable={false}
            className="preview-checks aspect-square w-full max-w-96 rounded-xl object-contain"
          />
        </>
      ) : (
        <p role="status" className="py-8 text-sm font-bold text-ink/70">
          {hasFailed ? 'بارگذاری PNG پیش‌نمایش ناموفق بود.' : 'در حال آماده‌سازی تصویر…'}
        </p>
      )}
    </section>
  );
}
