/*
 * Shows one gallery picture over its blurred thumbnail and lets the user zoom it. `useZoom` moves
 * the wrapper of both images, so they stay aligned. A tap on the picture stops here, while one
 * beside it goes on to the gallery.
 */
import { type MouseEvent, useRef, useState } from 'react';
import { DELETED_HOST_MEDIA_URL, getThumbnailUrl } from '#core/hostMedia.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';
import { isBesidePicture } from './pictureArea.ts';
import { useZoom } from './zoom.ts';

interface GalleryPictureProps {
  url: string;
  /** Position in the list, starting at 1. */
  number: number;
}

/**
 * The image element fills the whole box and the picture is fitted inside, so the element's edges
 * are not the picture's edges.
 */
const cover = 'absolute inset-0 size-full object-contain select-none';

/** One picture: shows its blurred thumbnail until it has loaded. */
export function GalleryPicture({ url, number }: GalleryPictureProps) {
  const layers = useRef<HTMLDivElement>(null);
  const zoomHandlers = useZoom(layers);
  // Nothing resets this for a new `url`, so the caller has to mount a new instance through `key`.
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  /** Taps outside the picture bubble to the gallery, which closes. */
  const keepTap = (event: MouseEvent) => {
    // The full picture must stay the last child; `useZoom` relies on this too.
    const picture = layers.current?.lastElementChild;
    if (!(picture instanceof HTMLImageElement)) return;
    const { naturalWidth: width, naturalHeight: height } = picture;
    const point = { x: event.clientX, y: event.clientY };
    // The rectangle includes the current zoom and offset. In a box of 400 × 800, a 200 × 100
    // picture covers 400 × 200, so a tap 150 pixels below the centre is beside it. Before the size
    // is known the comparisons involve NaN and fail, and the tap is kept.
    if (!isBesidePicture(point, picture.getBoundingClientRect(), { width, height })) event.stopPropagation();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape closes the gallery as well.
    // biome-ignore lint/a11y/useKeyWithClickEvents: see above.
    <div className="absolute inset-0 touch-none overflow-clip" {...zoomHandlers} onClick={keepTap}>
      <div ref={layers} className="absolute inset-0">
        {state === 'failed' ? (
          <AssetImage src={DELETED_HOST_MEDIA_URL} alt="این تصویر حذف شده است" className={cover} />
        ) : (
          <>
            <HostMediaImage
              src={getThumbnailUrl(url, 100, 100, 40)}
              alt="Loading..."
              className={joinClasses(
                cover,
                'blur-lg transition-opacity duration-300',
                state === 'loaded' && 'opacity-0',
              )}
            />
            <img
              src={url}
              alt={`Profile ${number}`}
              draggable={false}
              className={joinClasses(cover, state === 'loading' && 'opacity-0')}
              onLoad={() => setState('loaded')}
              onError={() => setState('failed')}
            />
          </>
        )}
      </div>
    </div>
  );
}
