/*
 * Shows one folder of a file store and lets the user walk through its subfolders. The
 * useMediaFolder hook loads the listing and holds path, error and page count; sortEntries then
 * splits the entries into folders, media and other files, each with its own section. Folder tiles,
 * breadcrumbs and the back button all lead to folder.open, while a deletion in a file tile ends in
 * folder.refresh.
 */
import { type ReactNode, useMemo, useRef } from 'react';
import { formatNumber } from '#ui/text/format.ts';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { Breadcrumbs } from './Breadcrumbs.tsx';
import { FolderTile } from './FolderTile.tsx';
import { MediaTile } from './MediaTile.tsx';
import { isProfileFolder, type MediaSource, mediaPageSize, parentPath, sortEntries } from './mediaFolder.ts';
import { OtherFileTile } from './OtherFileTile.tsx';
import { TileGrid } from './TileGrid.tsx';
import { useMediaFolder } from './useMediaFolder.ts';

interface MediaFolderProps {
  source: MediaSource;
}

export function MediaFolder({ source }: MediaFolderProps) {
  const folder = useMediaFolder(source);
  const { error, isRefreshing, listing, path, shownCount } = folder;
  // Sorting is repeated only for a new listing, not when more tiles are shown or a refresh begins.
  // Without a listing all three groups are empty; the hook still has to run then, so it stands
  // before the early returns.
  const { folders, media, others } = useMemo(() => sortEntries(listing?.entries ?? []), [listing]);
  // The outer element scrolls, not the grids, so both grids need it to measure which of their
  // blocks are near the visible part.
  const scroller = useRef<HTMLDivElement>(null);
  const isServer = source === 'server';

  // This branch is only for a store that has not delivered a listing yet. Once there is one, it
  // stays in sight while another folder loads or fails, and the error appears above the sections
  // instead.
  if (!listing) {
    if (folder.isFirstLoad) {
      return <ListNotice text={`در حال دریافت فایل‌های ${isServer ? 'سرور' : 'هاست FTP'}...`} />;
    }
    return (
      <>
        {error && <ErrorNotice text={error} />}
        <QuietButton isMain className="self-center" onClick={folder.retry}>
          تلاش مجدد
        </QuietButton>
      </>
    );
  }

  // With 120 pictures and a count of 50, 50 are shown, 70 are left and the button offers 50. After
  // one tap 100 are shown and it offers 20; after the next nothing is left and the button
  // disappears.
  const shown = media.slice(0, shownCount);
  const left = media.length - shown.length;
  // After a deletion the same folder is loaded again, and the number of shown pictures is kept,
  // since refresh doesn't reset it.
  const tileProps = { source, onDeleted: folder.refresh };
  return (
    <div
      ref={scroller}
      className="flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto overscroll-contain rounded-xl"
    >
      <header className="flex items-center gap-3 rounded-xl bg-white p-3">
        <div className="min-w-0 flex-1">
          <h2 lang="en" className="font-bold">
            {isServer ? 'Server File' : 'FTP Host'}
          </h2>
          <p className="text-xs font-bold break-words text-ink/70">
            {isServer ? 'فایل‌های VPS: ' : `فولدر ${listing.root} روی `}
            <bdi dir="ltr" className="inline-block max-w-full">
              {listing.publicBaseUrl}
            </bdi>
          </p>
        </div>
        <QuietButton disabled={isRefreshing} onClick={folder.refresh}>
          {isRefreshing ? '...' : 'بروزرسانی'}
        </QuietButton>
      </header>
      <div className="flex items-center gap-2">
        <Breadcrumbs root={listing.root || '/'} path={path} onOpen={folder.open} />
        {path && <QuietButton onClick={() => folder.open(parentPath(path))}>برگشت</QuietButton>}
      </div>
      {error && <ErrorNotice text={error} />}
      {folders.length > 0 && (
        <Section title={`فولدرها (${formatNumber(folders.length)})`}>
          <TileGrid entries={folders} scroller={scroller}>
            {(entry) => <FolderTile key={entry.relativePath} entry={entry} onOpen={folder.open} />}
          </TileGrid>
        </Section>
      )}
      {media.length > 0 && (
        <Section title={`عکس و ویدیو (${formatNumber(shown.length)} از ${formatNumber(media.length)})`}>
          <div className="grid grid-cols-4 gap-1.5">
            {shown.map((entry) => (
              <MediaTile
                key={entry.relativePath}
                entry={entry}
                showProfileCheck={!isServer && isProfileFolder(path)}
                {...tileProps}
              />
            ))}
          </div>
        </Section>
      )}
      {left > 0 && (
        <QuietButton isMain className="self-center" onClick={() => folder.showMore(media.length)}>
          نمایش {formatNumber(Math.min(mediaPageSize, left))} تای بعدی
        </QuietButton>
      )}
      {others.length > 0 && (
        <Section title={`سایر فایل‌ها (${formatNumber(others.length)})`}>
          <TileGrid entries={others} scroller={scroller}>
            {(entry) => <OtherFileTile key={entry.relativePath} entry={entry} {...tileProps} />}
          </TileGrid>
        </Section>
      )}
      {folders.length + media.length + others.length === 0 && <ListNotice text="این پوشه خالی است." />}
    </div>
  );
}

interface SectionProps {
  title: string;
  children: ReactNode;
}

function Section({ title, children }: SectionProps) {
  return (
    <section>
      <h3 className="px-1 pb-1.5 text-sm font-bold text-ink/70">{title}</h3>
      {children}
    </section>
  );
}
