import { useRef, useState } from 'react';
import { DELETED_HOST_MEDIA_URL, getThumbnailUrl } from '#core/hostMedia.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { HostMediaImage } from '#ui/pictures/HostMediaImage.tsx';
import { useZoom } from './zoom.ts';

interface GalleryPictureProps {
  url: string;
  /** Counting from 1. */
  number: number;
}

const cover = 'absolute inset-0 size-full object-contain select-none';

/** One picture: blurred from its thumbnail until the whole of it is there. */
export function GalleryPicture({ url, number }: GalleryPictureProps) {
  const layers = useRef<HTMLDivElement>(null);
  const zoomHandlers = useZoom(layers);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  return (
    <div className="absolute inset-0 touch-none overflow-hidden" {...zoomHandlers}>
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
