import { compressPicture, type Size } from './compressPicture.ts';

/** Scales a size down until its longer side is within the limit. */
export function fitChatImageSize({ height, width }: Size, maxSide: number): Size {
  const scale = Math.min(1, maxSide / Math.max(width, height));
  const scaled = (side: number) => Math.max(1, Math.round(side * scale));
  return { width: scaled(width), height: scaled(height) };
}

/** The picture to upload, in its own shape; a JPEG that is small enough already stays as it is. */
export async function compressChatImage(file: File): Promise<File> {
  const picture = await compressPicture(file, {
    side: 1920,
    bytes: 4 * 1024 * 1024,
    crop: (from, side) => ({ x: 0, y: 0, from, to: fitChatImageSize(from, side) }),
    fallbackName: 'image',
  });
  return file.type === 'image/jpeg' && file.size <= picture.size ? file : picture;
}
