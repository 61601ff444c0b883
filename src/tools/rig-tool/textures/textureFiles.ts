/*
 * Turns a texture entry into a blob for download, and a chosen file into an image that can be
 * drawn. Reading prefers stored bytes: first the replacement file, then the model's buffer, then a
 * data URI; drawing the shown image into a PNG comes last. Failures reject the promise, so callers
 * must catch them.
 */
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { imageNaturalSize, type TextureEntry, type TextureImage } from './textureEntries.ts';

/** File extensions by MIME type. */
export const textureExtensions: Record<string, string> = {
  'image/png': 'png',
  'image/jpeg': 'jpg',
  'image/webp': 'webp',
  'image/avif': 'avif',
};

async function encodePngBlob(image: TextureImage): Promise<Blob> {
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = imageNaturalSize(image);
  canvas.getContext('2d')?.drawImage(image, 0, 0);
  // toBlob reports a failure by passing null instead of throwing, hence the check after it.
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
  if (!blob) throw new Error('PNG encoding failed');
  return blob;
}

/** The image as stored in the file; it is encoded again only if it cannot be read from there. */
export async function readTextureBlob(
  entry: TextureEntry,
  parser: GLTF['parser'] | undefined,
): Promise<Blob> {
  const { file, imageDef, image } = entry;
  if (file) return file;
  const { bufferView, mimeType = '', uri = '' } = imageDef ?? {};
  // A type without a known extension falls through to the next source, because the download takes
  // its file extension from the blob's type.
  if (parser && bufferView !== undefined && mimeType in textureExtensions) {
    const bytes: ArrayBuffer = await parser.getDependency('bufferView', bufferView);
    return new Blob([bytes], { type: mimeType });
  }
  if (uri.startsWith('data:image/')) {
    const blob = await (await fetch(uri)).blob();
    if (blob.type in textureExtensions) return blob;
  }
  return encodePngBlob(image);
}

export async function decodeImageFile(file: File): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    // The object URL has to live until decoding has finished; the finally block then frees it
    // after a failure too.
    await image.decode();
  } finally {
    URL.revokeObjectURL(image.src);
  }
  if (image.naturalWidth === 0 || image.naturalHeight === 0) throw new Error('The picture has no size');
  return image;
}
