/*
 * Shows a picture by URL, preferring the copy in memory. Without one it waits for the core preload
 * if there is any, and otherwise uses `src` directly.
 */
import { useEffect, useState } from 'react';
import { getCorePreload, getObjectUrl, resolveAssetUrl } from '#media/assetManager.ts';
import type { AssetImageProps } from './AssetImage.tsx';

/** Change its `key` with the source: it remembers that the copy in memory failed. */
export function AssetUrlImage({ src, alt = '', ...rest }: AssetImageProps) {
  const [url, setUrl] = useState(() => getObjectUrl(src) ?? (getCorePreload() ? undefined : src));
  const isComing = url === undefined;

  useEffect(() => {
    if (!isComing) return;
    let isCurrent = true;
    const show = () => {
      if (isCurrent) setUrl(resolveAssetUrl(src) || src);
    };
    const preload = getCorePreload();
    if (preload) void preload.then(show);
    else show();
    return () => {
      isCurrent = false;
    };
  }, [src, isComing]);

  // Falls back from a failed copy to `src`; if that fails too, the state stays the same and
  // nothing loops.
  return <img {...rest} src={url} alt={alt} decoding="sync" onError={() => setUrl(src)} />;
}
