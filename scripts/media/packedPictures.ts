import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import sharp from 'sharp';

/** Part of the names in the cache, so that other settings or another encoder encode everything anew. */
const encoder = {
  lossy: { quality: 85, smartSubsample: true },
  /** Loss must save this share. So cards, patterns and other pictures of few colours stay exact. */
  worthLoss: 0.3,
  version: sharp.versions.webp,
};

/** The PNG as WebP; the PNG itself where that is smaller. */
export async function encodePicture(png: Buffer): Promise<Buffer> {
  const [exact, lossy] = await Promise.all([
    sharp(png).webp({ lossless: true }).toBuffer(),
    sharp(png).webp(encoder.lossy).toBuffer(),
  ]);
  const webp = lossy.length < (1 - encoder.worthLoss) * exact.length ? lossy : exact;
  return webp.length < png.length ? webp : png;
}

/**
 * Encodes the PNG files among the sources and returns them by path. `cache` keeps them for the next build, which drops
 * those that it no longer needs.
 */
export async function packPictures(root: string, sources: string[], cache: string) {
  mkdirSync(cache, { recursive: true });
  const needed = new Set<string>();

  async function pack(source: string) {
    const png = readFileSync(root + source);
    const name = createHash('sha256').update(JSON.stringify(encoder)).update(png).digest('hex');
    const file = cache + name;
    needed.add(name);
    if (existsSync(file)) return [source, readFileSync(file)] as const;
    const picture = await encodePicture(png);
    // Renamed when whole: an interrupted build must not leave half a picture.
    const unfinished = `${file}.${process.pid}`;
    writeFileSync(unfinished, picture);
    renameSync(unfinished, file);
    return [source, picture] as const;
  }

  const pictures = await Promise.all(sources.filter((source) => source.endsWith('.png')).map(pack));
  for (const name of readdirSync(cache)) if (!needed.has(name)) rmSync(cache + name);
  return new Map(pictures);
}
