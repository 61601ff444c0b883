import { mkdir, readFile } from 'node:fs/promises';
import { dirname, extname } from 'node:path';
import sharp, { type Sharp } from 'sharp';

export interface Finish {
  width?: number;
  height?: number;
  /** 1 to 100; for PNG it limits the reduction of the palette. */
  quality?: number;
  /** 0 to 1, only for PNG. Less of it makes large smooth pictures much smaller. */
  dither?: number;
  /** Crops the transparent border and scales the subject to fill the picture. */
  fill?: boolean;
  /** Radius of a blur, in pixels of the finished picture. */
  blur?: number;
  /** Below 1 darkens. */
  brightness?: number;
}

const clear = { r: 0, g: 0, b: 0, alpha: 0 };

/** Crops a picture to its subject, scales it to fit the box, and centres it. */
export async function fitted(picture: string | Buffer, width: number, height: number): Promise<Buffer> {
  const subject = await sharp(picture).trim({ background: clear, threshold: 4 }).toBuffer();
  return sharp(subject).resize(width, height, { fit: 'contain', background: clear }).png().toBuffer();
}

export async function write(picture: Sharp, file: string, quality = 90, dither = 0.9): Promise<number> {
  await mkdir(dirname(file), { recursive: true });
  const kind = extname(file);
  if (kind === '.webp') picture.webp({ quality, alphaQuality: 90, effort: 6, smartSubsample: true });
  else if (kind === '.jpg') picture.flatten({ background: '#fff' }).jpeg({ quality, mozjpeg: true });
  else picture.png({ palette: true, quality, effort: 10, dither });
  return (await picture.toFile(file)).size;
}

export async function finish(from: string, to: string, how: Finish = {}): Promise<number> {
  const { width, height = width, quality, dither, fill, blur, brightness = 1 } = how;
  const source = await readFile(from);
  const picture = fill && width && height ? await fitted(source, width, height) : source;
  const resized = sharp(picture).resize(width, height, { fit: 'cover' });
  if (brightness !== 1) resized.modulate({ brightness });
  return write(blur ? resized.blur(blur) : resized, to, quality, dither);
}
