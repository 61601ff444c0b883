/*
 * Shows a user's pictures full screen, with buttons, thumbnails and optional deletion. The index
 * held here selects the picture, and a change of index or URL mounts a fresh `GalleryPicture`,
 * which also drops its zoom. Clicks bubble up to the outer layer, which closes the gallery unless
 * the click was on a button or ended a drag. The list belongs to the caller: after a deletion a
 * shorter `images` resets the index.
 */
import { useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { getThumbnailUrl } from '#core/hostMedia.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { useModal } from '#ui/dialogs/useModal.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';
import { layerIndex } from '../layers.ts';
import { GalleryButton } from './GalleryButton.tsx';
import { GalleryPicture } from './GalleryPicture.tsx';

interface ImageGalleryProps {
  /**
   * URLs must be distinct, because the thumbnails use them as keys.
   */
  images: string[];
  initialIndex?: number;
  onClose: () => void;
  /** The caller removes the picture from the list. */
  onDelete?: (index: number) => Promise<void>;
  canDelete?: boolean;
}

const icons = {
  close: 'M6 6l12 12M18 6L6 18',
  previous: 'M15 5l-7 7 7 7',
  next: 'M9 5l7 7-7 7',
  delete: 'M4 7h16M9 7V4h6v3M6.500 7l1 13h9l1-13M10.500 11v5M13.500 11v5',
};

/** Pixels that a finger may move during a tap. */
const tapTolerance = 10;

/** Full-screen viewer for a user's pictures. */
export function ImageGallery({
  images,
  initialIndex = 0,
  onClose,
  onDelete,
  canDelete = false,
}: ImageGalleryProps) {
  const layer = useRef<HTMLDivElement>(null);
  // A ref, since remembering where the pointer went down needs no render.
  const pressedAt = useRef({ x: 0, y: 0 });
  // False for negative, fractional and too large indexes: 3 of three pictures starts at 0.
  const start = initialIndex in images ? initialIndex : 0;
  const [index, setIndex] = useState(start);
  const [isDeleting, setIsDeleting] = useState(false);
  /** Resets the index when the initial index or the number of pictures changes. */
  const [list, setList] = useState({ initialIndex, count: images.length });
  // Setting state while rendering makes React start over before it renders the children. `list`
  // has to be updated as well, or this would repeat forever. Opened at 2 of three pictures, a
  // deletion leaves no index 2, so the first picture is shown.
  if (list.initialIndex !== initialIndex || list.count !== images.length) {
    setList({ initialIndex, count: images.length });
    setIndex(start);
  }
  const url = images[index];
  // Called before the early return to keep the order of hooks. An empty list passes false, so no
  // modal is active while nothing is rendered.
  useModal(url !== undefined, layer, 'picture', onClose);
  if (url === undefined) return null;

  const deletePicture = async () => {
    if (!onDelete || !confirm('آیا از حذف این تصویر اطمینان دارید؟')) return;
    // Disables the delete button until the promise settles, so a second tap cannot send the same
    // index again.
    setIsDeleting(true);
    try {
      await onDelete(index);
      showToast('تصویر با موفقیت حذف شد', 'success');
    } catch {
      showToast('حذف تصویر ناموفق بود.', 'error');
    }
    // Reached after a failure too, because the error ends in the toast.
    setIsDeleting(false);
  };

  // Rendered into the body, yet React events still bubble to the component's parents, so the
  // handlers below stop them.
  return createPortal(
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes through the stack of modals.
    <div
      ref={layer}
      role="dialog"
      aria-modal="true"
      aria-label="تصاویر پروفایل"
      tabIndex={-1}
      lang="fa"
      dir="ltr"
      className="gallery"
      style={{ zIndex: layerIndex('picture') }}
      onPointerDown={(event) => {
        event.stopPropagation();
        pressedAt.current = { x: event.clientX, y: event.clientY };
      }}
      onClick={(event) => {
        event.stopPropagation();
        // A zoomed picture may have been dragged to a place beside it.
        const { x, y } = pressedAt.current;
        // From (100, 100) to (106, 108) is exactly 10 pixels and still a tap; to (108, 108) is
        // about 11.3 and not.
        const isTap = Math.hypot(event.clientX - x, event.clientY - y) <= tapTolerance;
        // `closest` is needed because a click on a button often lands on the icon or thumbnail
        // inside it.
        if (isTap && event.target instanceof Element && !event.target.closest('button')) onClose();
      }}
    >
      <div className="flex items-center justify-between px-4">
        <GalleryButton label="بستن" icon={icons.close} onClick={onClose} />
        <p className="font-bold tabular-nums">
          {index + 1} / {images.length}
        </p>
        {canDelete && onDelete ? (
          <GalleryButton
            label="حذف تصویر"
            icon={icons.delete}
            disabled={isDeleting}
            onClick={deletePicture}
          />
        ) : (
          <span className="size-11" />
        )}
      </div>
      <div className="relative min-h-0 flex-1">
        <GalleryPicture key={`${index} ${url}`} url={url} number={index + 1} />
        {index > 0 && (
          <GalleryButton
            label="تصویر قبلی"
            icon={icons.previous}
            className="absolute! top-1/2 left-3 -translate-y-1/2"
            onClick={() => setIndex(index - 1)}
          />
        )}
        {index < images.length - 1 && (
          <GalleryButton
            label="تصویر بعدی"
            icon={icons.next}
            className="absolute! top-1/2 right-3 -translate-y-1/2"
            onClick={() => setIndex(index + 1)}
          />
        )}
      </div>
      {images.length > 1 && (
        <div className="flex justify-center-safe gap-2 overflow-x-auto px-4">
          {images.map((image, position) => (
            <button
              key={image}
              type="button"
              aria-label={`تصویر ${position + 1}`}
              aria-current={position === index}
              onClick={() => setIndex(position)}
              className={joinClasses(
                'size-14 shrink-0 overflow-hidden rounded-xl border-2',
                position === index ? 'border-cyan-glow' : 'border-transparent opacity-60',
              )}
            >
              <HostMediaImage src={getThumbnailUrl(image, 100, 100, 40)} className="size-full object-cover" />
            </button>
          ))}
        </div>
      )}
    </div>,
    document.body,
  );
}
