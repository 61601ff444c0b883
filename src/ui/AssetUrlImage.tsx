import { useState } from 'react';
import { resolveAssetUrl } from '#runtime/media/assetManager.ts';
import type { AssetImageProps } from './AssetImage.tsx';

/** Mount it anew (by its key) for another source: it remembers that the copy in memory failed. */
export function AssetUrlImage({ src, alt = '', ...rest }: AssetImageProps) {
  const [url, setUrl] = useState(() => resolveAssetUrl(src) || src);
  return <img {...rest} src={url} alt={alt} decoding="sync" onError={() => setUrl(src)} />;
}
