import { useEffect, useState } from 'react';
import { resolveAssetUrl } from '#media/assetManager.ts';

/** For a large picture that shows something else than the small one. */
const patienceMs = 1000;

interface RevealedPictureProps {
  small: string;
  large: string | undefined;
  /** The large picture shows the same, so it can take the place of the small one at any time. */
  isEnlarged: boolean;
  className: string;
  /** In pixels. */
  size: number;
}

/** Shows the large picture as soon as it has loaded, and until then the small one if both show the same. */
export function RevealedPicture({ small, large, isEnlarged, className, size }: RevealedPictureProps) {
  const [url, setUrl] = useState(() => (isEnlarged || !large ? resolveAssetUrl(small) : null));

  useEffect(() => {
    if (!large) return;
    const showSmall = () => setUrl((shown) => shown ?? resolveAssetUrl(small));
    const timer = setTimeout(showSmall, patienceMs);
    const picture = new Image();
    picture.src = large;
    // Once decoded it appears without a gap.
    picture.decode().then(() => setUrl((shown) => (isEnlarged ? large : (shown ?? large))), showSmall);
    return () => clearTimeout(timer);
  }, [small, large, isEnlarged]);

  if (!url) return <span style={{ width: size, height: size }} />;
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
