/*
 * Loads a named set of images as repeating textures and hands them over together in one state
 * change. The effect belongs to the identity of `urls`: another object disposes the old textures
 * and starts a new load.
 */
import { useEffect, useState } from 'react';
import { CanvasTexture, RepeatWrapping, SRGBColorSpace, type Texture } from 'three';
import { loadImageCanvas } from '#media/assetManager.ts';

/** More than this is invisible at the floor's slant. */
const anisotropy = 4;

async function loadTexture(url: string): Promise<Texture> {
  const texture = new CanvasTexture(await loadImageCanvas(url));
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = anisotropy;
  // The walls and the ring have uvs beyond 1, which would smear the picture's last pixels without
  // repeating.
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  return texture;
}

/** The textures of these asset keys; empty until all are loaded, and when one fails. The list must not change. */
export function usePictures<Name extends string>(
  urls: Readonly<Record<Name, string>>,
): Partial<Record<Name, Texture>> {
  const [pictures, setPictures] = useState<Partial<Record<Name, Texture>>>({});
  useEffect(() => {
    let isMounted = true;
    const names = Object.keys(urls) as Name[];
    const loading = Promise.all(names.map((name) => loadTexture(urls[name])));
    loading
      .then((textures) => {
        if (!isMounted) return;
        const loaded: Partial<Record<Name, Texture>> = {};
        // `Promise.all` keeps the order of `names`, whichever image arrives first.
        for (const [place, name] of names.entries()) loaded[name] = textures[place];
        setPictures(loaded);
      })
      .catch((error: unknown) => console.error('Could not load color floor textures', error));
    return () => {
      isMounted = false;
      const dispose = (textures: Texture[]) => {
        for (const texture of textures) texture.dispose();
      };
      // Also covers a load that is still running: its textures are disposed once they arrive. The
      // empty catch is there because the failure is already logged above.
      loading.then(dispose).catch(() => {});
    };
  }, [urls]);
  return pictures;
}
