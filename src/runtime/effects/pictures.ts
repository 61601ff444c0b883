import { SRGBColorSpace, type Texture, TextureLoader } from 'three';

interface SharedPicture {
  texture: Promise<Texture>;
  users: number;
}

/** Layers of one picture share it, on the graphics card too. */
const pictures = new Map<string, SharedPicture>();

/** Loads a layer's own view of a picture; the answer gives it back. */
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
