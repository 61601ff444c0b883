/*
 * Loads the five tile faces once for each mount and sets them in a single state change, so a
 * caller has either the full set or null. The textures belong to this hook and are disposed after
 * unmount.
 */
import { useEffect, useState } from 'react';
import { CanvasTexture, SRGBColorSpace, type Texture } from 'three';
import { loadImageCanvas } from '#runtime/media/assetManager.ts';
import { colorFloorTileTextures, type TileKey } from './palette.ts';

/** Only the few sharpest levels of a slanted tile differ above this. */
const anisotropy = 4;

async function loadTexture(url: string): Promise<Texture> {
  const texture = new CanvasTexture(await loadImageCanvas(url));
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = anisotropy;
  return texture;
}

/** The faces of the tiles; null until all are loaded, and when one fails. */
export function useTilePictures(): Record<TileKey, Texture> | null {
  const [pictures, setPictures] = useState<Record<TileKey, Texture> | null>(null);
  useEffect(() => {
    let isMounted = true;
    const urls = colorFloorTileTextures;
    // The order must match the names taken apart below, as the results come by position.
    const loading = Promise.all([
      loadTexture(urls.red),
      loadTexture(urls.blue),
      loadTexture(urls.yellow),
      loadTexture(urls.green),
      loadTexture(urls.white),
    ]);
    loading
      .then(([red, blue, yellow, green, white]) => {
        // After an unmount the textures are not put into state; the cleanup disposes them.
        if (isMounted) setPictures({ red, blue, yellow, green, white });
      })
      .catch((error: unknown) => console.error('Could not load color floor textures', error));
    return () => {
      isMounted = false;
      const dispose = (textures: Texture[]) => {
        for (const texture of textures) texture.dispose();
      };
      // Waits for a load that is still running, then frees its textures.
      loading.then(dispose).catch(() => {});
    };
  }, []);
  return pictures;
}
