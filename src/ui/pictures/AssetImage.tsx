import type { CSSProperties } from 'react';
import { isSvgKey } from '#runtime/media/assetBytes.ts';
import { isGameAsset } from '#runtime/media/assetManager.ts';
import { AssetCanvasImage } from './AssetCanvasImage.tsx';
import { AssetUrlImage } from './AssetUrlImage.tsx';

export interface AssetImageProps {
  /** Media address or any other picture address. */
  src: string;
  alt?: string;
  className?: string;
  style?: CSSProperties;
  draggable?: boolean | 'true' | 'false';
  'aria-hidden'?: boolean;
}

/** A picture of the media server. Pictures of games have no address of their own: a canvas shows them. */
export function AssetImage({ src, draggable, 'aria-hidden': hidden, ...rest }: AssetImageProps) {
  return isGameAsset(src) && !isSvgKey(src) ? (
    <AssetCanvasImage assetKey={src} draggable={draggable === true || draggable === 'true'} {...rest} />
  ) : (
    <AssetUrlImage key={src} src={src} draggable={draggable} aria-hidden={hidden} {...rest} />
  );
}
