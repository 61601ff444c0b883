import { compressPicture } from './compressPicture.ts';

/** The centred square of the picture, as a JPEG of at most 1 MiB. */
export const compressAvatarImage = (file: File): Promise<File> =>
  compressPicture(file, {
    side: 1080,
    bytes: 1024 * 1024,
    crop: ({ height, width }, largestSide) => {
      const square = Math.min(width, height);
      const side = Math.min(square, largestSide);
      return {
        x: Math.floor((width - square) / 2),
        y: Math.floor((height - square) / 2),
        from: { width: square, height: square },
        to: { width: side, height: side },
      };
    },
    fallbackName: 'avatar',
  });
