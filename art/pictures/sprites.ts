import sharp from 'sharp';
import { fitted, write } from './finish.ts';

/** Where the user interface looks for each icon in its sheet: x, y, edge. */
const places: Record<string, [number, number, number]> = {
  audio: [0, 0, 200],
  history: [202, 0, 200],
  gem: [404, 0, 100],
  home: [0, 202, 200],
  leaderboard: [202, 202, 200],
  level: [404, 202, 100],
  lock: [0, 404, 200],
  member: [202, 404, 200],
  owner: [404, 404, 100],
  'member-active': [0, 606, 200],
  notifications: [202, 606, 200],
  verified: [404, 606, 100],
  settings: [0, 808, 200],
  shop: [202, 808, 200],
  social: [0, 1010, 200],
  stats: [202, 1010, 200],
};

export const spriteNames = Object.keys(places);

export async function writeSprites(renderOf: (name: string) => string, file: string): Promise<number> {
  const icons = Object.entries(places).map(async ([name, [left, top, edge]]) => ({
    input: await fitted(renderOf(name), edge, edge),
    left,
    top,
  }));
  const sheet = sharp({
    create: { width: 504, height: 1210, channels: 4, background: { r: 0, g: 0, b: 0, alpha: 0 } },
  });
  // Composite first: a resize or an encoder in the same pipeline would run before it.
  const filled = await sheet
    .composite(await Promise.all(icons))
    .png()
    .toBuffer();
  return write(sharp(filled), file, 90);
}
