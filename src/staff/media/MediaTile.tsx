/*
 * Shows a picture or video as a square tile and opens it in a FileViewer. An FTP file is displayed
 * straight from its public address, whereas a server file has none and is fetched as an object
 * URL, only while the viewer is open. Deletion goes through useFileDeletion, which on success
 * closes the viewer and tells the folder to load again. Thumbnail handles pictures whose small
 * version fails to load.
 */
import { useState } from 'react';
import { getThumbnailUrl, secureHostMediaUrl } from '#core/hostMedia.ts';
import type { MediaEntry } from '#rules/records/staffServer.ts';
import { formatBytes } from '../server-tab/metrics/metricTexts.ts';
import { FileIconTile } from './FileIconTile.tsx';
import { ContentNotice, FileViewer } from './FileViewer.tsx';
import type { MediaSource } from './mediaFolder.ts';
import { useFileDeletion } from './useFileDeletion.ts';
import { useServerFileObjectUrl } from './useServerFileObjectUrl.ts';

const mediaThumbSize = 200;
const mediaThumbQuality = 50;

interface MediaTileProps {
  entry: MediaEntry;
  showProfileCheck: boolean;
  source: MediaSource;
  onDeleted: () => void;
}

/** A picture or video; a tap shows it in full. */
export function MediaTile({ entry, showProfileCheck, source, onDeleted }: MediaTileProps) {
  const [isOpen, setOpen] = useState(false);
  const isServer = source === 'server';
  const isVideo = entry.type === 'video';
  // The mark from the server counts only where the folder says so; it changes both the badge on
  // the tile and the question asked before deleting.
  const isMarked = showProfileCheck && entry.usedInProfile;
  // Waiting for the viewer keeps a grid of server files from fetching the content of each one.
  // Closing it turns the hook off, which releases the object URL.
  const file = useServerFileObjectUrl(entry.relativePath, isServer && isOpen);
  const deletion = useFileDeletion({
    source,
    relativePath: entry.relativePath,
    question: isMarked ? 'این عکس در پروفایل کاربر استفاده شده. حذف شود؟' : `فایل «${entry.name}» حذف شود؟`,
    // The viewer is closed first, because the refreshed listing may no longer contain this entry.
    onDeleted: () => {
      setOpen(false);
      onDeleted();
    },
  });
  // Null for server files whatever their entry holds, so the viewer shows their name without a
  // link.
  const link = !isServer && entry.url ? secureHostMediaUrl(entry.url) : null;
  // An FTP file without a usable address has nothing to show and gets no tile. The return has to
  // stay below the hooks, which React needs in the same order at each render.
  if (!isServer && !link) return null;
  const address = link ?? file.objectUrl;
  // A server picture gets an icon on its tile, since a preview would need the whole file; a video
  // gets one in either store.
  const hasPicture = link !== null && !isVideo;

  return (
    <>
      <button
        type="button"
        aria-label={entry.name}
        className="relative aspect-square overflow-clip rounded-xl bg-white active:opacity-80"
        onClick={() => {
          // The deletion state outlives the viewer, so an error from an earlier attempt would
          // still be there on opening again.
          deletion.clearError();
          setOpen(true);
        }}
      >
        {hasPicture ? <Thumbnail entry={entry} address={link} /> : <FileIconTile entry={entry} />}
        <span
          dir="ltr"
          className="absolute inset-x-0 bottom-0 bg-night/70 px-1 py-0.5 text-[9.5px] leading-3 font-bold text-white"
        >
          {hasPicture && <span className="block truncate">{entry.name}</span>}
          {formatBytes(entry.size)}
        </span>
        {isVideo && (
          <span className="absolute top-1 left-1 rounded-md bg-night/75 px-1 text-[10px] leading-4 font-bold text-white">
            ویدیو
          </span>
        )}
        {isMarked && (
          <span
            role="img"
            aria-label="در پروفایل"
            title="در پروفایل کاربر استفاده شده"
            className="absolute top-1 right-1 grid size-5 place-items-center rounded-full bg-[#2f9e44] text-xs font-bold text-white ring-2 ring-white"
          >
            ✓
          </span>
        )}
      </button>
      <FileViewer open={isOpen} entry={entry} link={link} deletion={deletion} onClose={() => setOpen(false)}>
        {/* As high before the picture is loaded, or the buttons above would move under the finger. */}
        <div className="flex h-[calc(70*var(--dvh))] min-h-0 items-center justify-center bg-night text-white">
          {!address && <ContentNotice error={file.error} />}
          {address && isVideo && (
            <video src={address} controls autoPlay playsInline preload="metadata" className="size-full" />
          )}
          {address && !isVideo && (
            <img
              src={address}
              alt={entry.name}
              referrerPolicy="no-referrer"
              className="size-full object-contain"
            />
          )}
        </div>
      </FileViewer>
    </>
  );
}

/** Falls back to the full picture once, and then to an icon. */
function Thumbnail({ entry, address }: { entry: MediaEntry; address: string }) {
  // Counts failed loads: 0 asks for the 200 by 200 thumbnail, 1 for the full address, and 2 gives
  // up and shows the icon. Each failure changes the address or removes the image, so the fallback
  // can't loop.
  const [failures, setFailures] = useState(0);
  if (failures > 1) return <FileIconTile entry={entry} />;
  return (
    <img
      src={
        failures === 0 ? getThumbnailUrl(address, mediaThumbSize, mediaThumbSize, mediaThumbQuality) : address
      }
      alt=""
      width={mediaThumbSize}
      height={mediaThumbSize}
      loading="lazy"
      decoding="async"
      referrerPolicy="no-referrer"
      draggable={false}
      className="size-full object-cover"
      onError={() => setFailures(failures + 1)}
    />
  );
}
