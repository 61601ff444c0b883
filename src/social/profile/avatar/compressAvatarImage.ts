/**
 * Turns a chosen picture into a square JPEG for use as an avatar. The file is decoded once, then
 * drawn and encoded with one setting after another until a result fits the byte limit. If any step
 * throws, the original file is returned, so callers need no error handling of their own.
 */
const avatarMaxSide = 1080;
const avatarMaxBytes = 1024 * 1024;
const avatarJpegQuality = 0.85;
const avatarMinJpegQuality = 0.4;
/** Smaller pictures are not shrunk any further. */
const avatarMinSide = 480;

interface Encoding {
  /** Pixels. */
  side: number;
  quality: number;
}

/** From the best picture to the smallest file: lower quality first, then fewer pixels. */
export function listAvatarEncodings(pictureSide: number): Encoding[] {
  let side = Math.min(pictureSide, avatarMaxSide);
  const encodings: Encoding[] = [];
  // Counts in whole percents to avoid the rounding drift of repeated 0.05 steps. This yields 0.85
  // down to 0.45; the minimum is added once below.
  for (let percent = avatarJpegQuality * 100; percent > avatarMinJpegQuality * 100; percent -= 5) {
    encodings.push({ side, quality: percent / 100 });
  }
  encodings.push({ side, quality: avatarMinJpegQuality });
  // The check precedes the shrinking, so the last side may fall below the minimum: 563 is above
  // 480 and still becomes 478.
  while (side > avatarMinSide) {
    side = Math.floor(side * 0.85);
    encodings.push({ side, quality: avatarMinJpegQuality });
  }
  return encodings;
}

async function decodePicture(file: File): Promise<ImageBitmap> {
  try {
    // The await matters: without it a rejection would bypass the catch and the retry without
    // options.
    return await createImageBitmap(file, { imageOrientation: 'from-image' });
  } catch {
    return createImageBitmap(file);
  }
}

/** Draws the centred square of the picture. */
function renderSquare(bitmap: ImageBitmap, { side, quality }: Encoding): Promise<Blob> {
  const canvas = document.createElement('canvas');
  canvas.width = side;
  canvas.height = side;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('2D canvas unavailable');
  const { height, width } = bitmap;
  // For 4000 by 3000 pixels the square is 3000, cut 500 from the left and 0 from the top.
  const square = Math.min(width, height);
  // JPEG has no transparency; without the white ground, transparent areas would turn black.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, side, side);
  context.drawImage(
    bitmap,
    Math.floor((width - square) / 2),
    Math.floor((height - square) / 2),
    square,
    square,
    0,
    0,
    side,
    side,
  );
  return new Promise((resolve, reject) => {
    const finish = (blob: Blob | null) => (blob ? resolve(blob) : reject(new Error('JPEG encode failed')));
    canvas.toBlob(finish, 'image/jpeg', quality);
  });
}

/** Returns a square JPEG of at most 1 MiB; GIFs and pictures that cannot be decoded are returned unchanged. */
export async function compressAvatarImage(file: File): Promise<File> {
  // Drawing to a canvas would keep a single frame of an animation.
  if (file.type === 'image/gif' || /\.gif$/i.test(file.name)) return file;
  let bitmap: ImageBitmap | undefined;
  try {
    bitmap = await decodePicture(file);
    let picture: Blob = file;
    // Each attempt draws from the decoded bitmap, so quality losses do not add up.
    for (const encoding of listAvatarEncodings(Math.min(bitmap.width, bitmap.height))) {
      picture = await renderSquare(bitmap, encoding);
      if (picture.size <= avatarMaxBytes) break;
    }
    const name = file.name.replace(/\.[^.]*$/, '') || 'avatar';
    return new File([picture], `${name}.jpg`, { type: 'image/jpeg', lastModified: Date.now() });
  } catch (error) {
    console.warn('[NuVaro] avatar compress failed; uploading original', error);
    return file;
  } finally {
    bitmap?.close();
  }
}
