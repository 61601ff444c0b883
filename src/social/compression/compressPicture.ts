export interface Size {
  width: number;
  height: number;
}

interface Encoding {
  /** Longest side in pixels. */
  side: number;
  quality: number;
}

export interface PictureLimits {
  /** Longest side of the best encoding. */
  side: number;
  /** Wanted size of the file. */
  bytes: number;
  /** The part of the picture that is kept, and how large it becomes for a given longest side. */
  crop: (picture: Size, side: number) => { x: number; y: number; from: Size; to: Size };
  /** Name of a file that has none. */
  fallbackName: string;
}

const firstPercent = 85;
const lastPercent = 40;
/** Smaller pictures are not shrunk any further. */
const smallestSide = 480;

/** From the best picture to the smallest file: lower quality first, then fewer pixels. */
export function listEncodings(firstSide: number): Encoding[] {
  const encodings: Encoding[] = [];
  for (let percent = firstPercent; percent >= lastPercent; percent -= 5) {
    encodings.push({ side: firstSide, quality: percent / 100 });
  }
  for (let side = firstSide; side > smallestSide; ) {
    side = Math.floor(side * 0.85);
    encodings.push({ side, quality: lastPercent / 100 });
  }
  return encodings;
}

export const jpegFileName = (name: string, fallback: string) =>
  `${name.replace(/\.[^.]*$/, '') || fallback}.jpg`;

/** Some browsers refuse the option. */
const decode = (file: Blob) =>
  createImageBitmap(file, { imageOrientation: 'from-image' }).catch(() => createImageBitmap(file));

const encode = (canvas: HTMLCanvasElement, quality: number) =>
  new Promise<Blob>((resolve, reject) => {
    const finish = (blob: Blob | null) => (blob ? resolve(blob) : reject(new Error('JPEG encode failed')));
    canvas.toBlob(finish, 'image/jpeg', quality);
  });

async function reencode(file: File, { bytes, crop, fallbackName, side }: PictureLimits): Promise<File> {
  const bitmap = await decode(file);
  try {
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d');
    if (!context) throw new Error('2D canvas unavailable');
    let picture: Blob = file;
    for (const encoding of listEncodings(side)) {
      const { from, to, x, y } = crop(bitmap, encoding.side);
      Object.assign(canvas, to);
      context.fillStyle = '#fff';
      context.fillRect(0, 0, to.width, to.height);
      context.drawImage(bitmap, x, y, from.width, from.height, 0, 0, to.width, to.height);
      picture = await encode(canvas, encoding.quality);
      if (picture.size <= bytes) break;
    }
    const name = jpegFileName(file.name, fallbackName);
    return new File([picture], name, { type: 'image/jpeg', lastModified: Date.now() });
  } finally {
    bitmap.close();
  }
}

/** A smaller JPEG, or the file itself if it may be animated or cannot be decoded. */
export async function compressPicture(file: File, limits: PictureLimits): Promise<File> {
  if (file.type === 'image/gif' || /\.gif$/i.test(file.name)) return file;
  try {
    return await reencode(file, limits);
  } catch (error) {
    console.warn('[NuVaro] picture could not be compressed; uploading original', error);
    return file;
  }
}
