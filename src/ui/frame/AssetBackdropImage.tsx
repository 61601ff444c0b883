/*
 * Shows a picture from its object URL if there is one, and otherwise fetches the bytes first. If
 * that fails, the asset key itself becomes the address.
 */
import { useLayoutEffect, useState } from 'react';
import { fetchMediaBytes, getObjectUrl } from '#media/assetManager.ts';

/** A media picture that covers its parent. */
export function AssetBackdropImage({ assetKey }: { assetKey: string }) {
  const [url, setUrl] = useState(() => getObjectUrl(assetKey));

  // A layout effect, so that a changed key does not paint the old picture first.
  useLayoutEffect(() => {
    const ready = getObjectUrl(assetKey);
    setUrl(ready);
    if (ready) return;
    let isCurrent = true;
    fetchMediaBytes(assetKey)
      .then(() => getObjectUrl(assetKey))
      .catch(() => null)
      .then((loaded) => {
        // A slow fetch for an earlier key must not replace the current picture.
        if (isCurrent) setUrl(loaded ?? assetKey);
      });
    return () => {
      isCurrent = false;
    };
  }, [assetKey]);

  return (
    url && (
      <img
        src={url}
        alt=""
        draggable={false}
        className="pointer-events-none absolute inset-0 size-full max-w-none object-cover"
        onError={() => setUrl(assetKey)}
      />
    )
  );
}
