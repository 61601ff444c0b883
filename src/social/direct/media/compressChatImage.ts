const chatImageMaxSide = 1920;
const chatImageTargetBytes = 4 * 1024 * 1024;
const chatImageStartQuality = 0.85;
const chatImageMinQuality = 0.4;
const qualityStep = 0.05;
const chatImageMinSide = 480;
const sideFactor = 0.85;

interface Size {
  width: number;
  height: number;
}

/** Scales a size down until its longer side is within the limit. */
export function fitChatImageSize({ height, width }: Size, maxSide: number): Size {
  const scale = Math.min(1, maxSide / Math.max(width, height));
  const scaled = (side: number) => Math.max(1, Math.round(side * scale));
  return { width: scaled(width), height: scaled(height) };
}

export const chatJpegFileName = (name: string) => `${name.replace(/\.[^.]*$/, '') || 'image'}.jpg`;

/** Encodes with falling quality, then with falling size, until the result is small enough. */
export async function encodeWithinLimit<Result extends { size: number }>(
  encode: (maxSide: number, quality: number) => Promise<Result>,
): Promise<Result> {
  let maxSide = chatImageMaxSide;
  let quality = chatImageStartQuality;
  let result = await encode(maxSide, quality);
  while (result.size > chatImageTargetBytes && quality > chatImageMinQuality) {
    // Rounded, because repeated subtraction would leave a remainder above the lowest quality.
    quality = Math.max(chatImageMinQuality, Math.round((quality - qualityStep) * 100) / 100);
    result = await encode(maxSide, quality);
  }
  while (result.size > chatImageTargetBytes && maxSide > chatImageMinSide) {
    maxSide = Math.floor(maxSide * sideFactor);
    result = await encode(maxSide, quality);
  }
  return result;
}

/** Some browsers refuse the option. */
const decode = (file: Blob) =>
  createImageBitmap(file, { imageOrientation: 'from-image' }).catch(() => createImageBitmap(file));

async function reencode(file: File): Promise<File> {
  const bitmap = await decode(file);
  try {
    const canvas = document.createElement('canvas');
    const pen = canvas.getContext('2d');
    if (!pen) return file;
    const jpeg = await encodeWithinLimit((maxSide, quality) => {
      Object.assign(canvas, fitChatImageSize(bitmap, maxSide));
      pen.fillStyle = '#fff';
      pen.fillRect(0, 0, canvas.width, canvas.height);
      pen.drawImage(bitmap, 0, 0, canvas.width, canvas.height);
      return new Promise<Blob>((resolve, reject) => {
        const keep = (blob: Blob | null) => (blob ? resolve(blob) : reject(new Error('JPEG encode failed')));
        canvas.toBlob(keep, 'image/jpeg', quality);
      });
    });
    if (file.type === 'image/jpeg' && file.size <= jpeg.size) return file;
    return new File([jpeg], chatJpegFileName(file.name), { type: 'image/jpeg', lastModified: Date.now() });
  } finally {
    bitmap.close();
  }
}

/** The picture to upload: a smaller JPEG, or the file itself if it is animated or cannot be decoded. */
export async function compressChatImage(file: File): Promise<File> {
  if (file.type === 'image/gif' || /\.gif$/i.test(file.name)) return file;
  try {
    return await reencode(file);
  } catch (error) {
    console.warn('[NuVaro] chat image compress failed; uploading original', error);
    return file;
  }
}
