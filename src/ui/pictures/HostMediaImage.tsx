import { useLayoutEffect, useRef, useState } from 'react';
import {
  invalidateAvatarImageCache,
  isAvatarUrlKnownMissing,
  peekCachedAvatarUrl,
  resolveAvatarDisplayUrl,
} from '#core/avatarCache.ts';
import { DELETED_HOST_MEDIA_URL } from '#core/hostMedia.ts';
import { resolveAssetUrl } from '#media/assetManager.ts';

interface HostMediaImageProps {
  src?: string | null;
  alt?: string;
  className?: string;
  draggable?: boolean;
}

const placeholder = () => resolveAssetUrl(DELETED_HOST_MEDIA_URL) || DELETED_HOST_MEDIA_URL;

/** A picture that a user has uploaded; renders nothing until it has loaded, and a placeholder when it was deleted. */
export function HostMediaImage({ src, alt = '', className, draggable = false }: HostMediaImageProps) {
  const [shown, setShown] = useState<string | null>(null);
  const currentSource = useRef(src);

  const resolve = async (source: string) => {
    const showIfCurrent = (url: string) => {
      if (currentSource.current === source) setShown(url);
    };
    const result = await resolveAvatarDisplayUrl(source, {
      onMissing: () => showIfCurrent(placeholder()),
    });
    if (result.status === 'ok') showIfCurrent(result.displayUrl);
    if (result.status === 'missing') showIfCurrent(placeholder());
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another source starts anew.
  useLayoutEffect(() => {
    currentSource.current = src;
    if (!src) return setShown(null);
    if (isAvatarUrlKnownMissing(src)) return setShown(placeholder());
    setShown(peekCachedAvatarUrl(src));
    void resolve(src);
    return () => {
      currentSource.current = null;
    };
  }, [src]);

  const handleError = () => {
    if (!src || !shown || shown === placeholder()) return;
    // If the cache has dropped the copy, its URL was revoked and is resolved again; otherwise the picture is broken.
    if (peekCachedAvatarUrl(src) !== shown) return void resolve(src);
    void invalidateAvatarImageCache(src);
    setShown(placeholder());
  };

  return (
    shown && <img src={shown} alt={alt} className={className} draggable={draggable} onError={handleError} />
  );
}
