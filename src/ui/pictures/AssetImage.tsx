import type { CSSProperties } from 'react';
import { isSvgKey } from '#media/assetBytes.ts';
import { isGameAsset } from '#media/assetManager.ts';
import { AssetCanvasImage } from './AssetCanvasImage.tsx';
import { AssetUrlImage } from './AssetUrlImage.tsx';

export interface AssetImageProps {
  /** Asset key or any other URL. */
  src: string;
  alt?: string;
  className?: string;
  style?: CSSProperties;
  draggable?: boolean | 'true' | 'false';
  'aria-hidden'?: boolean;
}

/** A picture of the app's media. Pictures of games have no URL and are drawn into a canvas. */
export function AssetImage({ src, draggable, 'aria-hidden': hidden, ...rest }: AssetImageProps) {
  return isGameAsset(src) && !isSvgKey(src) ? (
    <AssetCanvasImage assetKey={src} draggable={draggable === true || draggable === 'true'} {...rest} />
  ) : (
    <AssetUrlImage key={src} src={src} draggable={draggable} aria-hidden={hidden} {...rest} />
  );
}
