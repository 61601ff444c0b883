import { SRGBColorSpace, type Texture, TextureLoader } from 'three';

interface SharedPicture {
  texture: Promise<Texture>;
  users: number;
}

/** Layers with the same picture share its image and its graphics memory. */
const pictures = new Map<string, SharedPicture>();

/** Loads a texture for one layer and returns a function that releases it. */
export function loadLayerTexture(
  url: string,
  onLoad: (texture: Texture) => void,
  onError: (() => void) | undefined,
): () => void {
  const picture = pictures.get(url) ?? { texture: new TextureLoader().loadAsync(url), users: 0 };
  pictures.set(url, picture);
  picture.users += 1;
  let own: Texture | null = null;
  let isWanted = true;
  picture.texture.then(
    (texture) => {
      if (!isWanted) return;
      own = texture.clone();
      own.colorSpace = SRGBColorSpace;
      onLoad(own);
    },
    () => {
      if (isWanted) onError?.();
    },
  );
  return () => {
    isWanted = false;
    own?.dispose();
    picture.users -= 1;
    if (picture.users === 0) pictures.delete(url);
  };
}
