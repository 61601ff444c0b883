import { useEffect, useMemo } from 'react';
import type { Texture } from 'three';

/** Paints a texture once, and releases it with the component. */
export function usePaintedTexture<Painted extends Texture>(paint: () => Painted): Painted {
  const texture = useMemo(paint, [paint]);
  useEffect(() => () => texture.dispose(), [texture]);
  return texture;
}
