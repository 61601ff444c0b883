import { useEffect, useState } from 'react';
import { resolveAssetUrl } from '#media/assetManager.ts';

interface RevealedPictureProps {
  small: string;
  large: string | undefined;
  className: string;
  /** In pixels. */
  size: number;
}

/** Shows the small picture until the large one has loaded. */
export function RevealedPicture({ small, large, className, size }: RevealedPictureProps) {
  const [url, setUrl] = useState(() => resolveAssetUrl(small));

  useEffect(() => {
    if (!large) return;
    const picture = new Image();
    picture.src = large;
    // Once decoded it replaces the small one without a gap. After a failure the small one stays.
    picture.decode().then(
      () => setUrl(large),
      () => {},
    );
  }, [large]);

  return (
    <img
      src={url}
      alt=""
      draggable={false}
      decoding="sync"
      className={className}
      style={{ width: size, height: size }}
      onError={() => setUrl(small)}
    />
  );
}
