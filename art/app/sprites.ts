import sharp from 'sharp';
import { uiSpriteAtlas, uiSpriteSheetSize } from '#ui/pictures/spriteAtlas.ts';
import { fitted, write } from '../studio/finish.ts';

/** The sheet has each icon at the position that the user interface uses. */
export const spriteNames: string[] = Object.keys(uiSpriteAtlas);

export async function writeSprites(renderOf: (name: string) => string, file: string): Promise<number> {
  const icons = Object.entries(uiSpriteAtlas).map(async ([name, [left, top, width, height]]) => ({
    input: await fitted(renderOf(name), width, height),
    left,
    top,
  }));
  const sheet = sharp({
    create: { ...uiSpriteSheetSize, channels: 4, background: { r: 0, g: 0, b: 0, alpha: 0 } },
  });
  // Composited in a pipeline of its own: sharp would otherwise resize before it composites.
  const filled = await sheet
    .composite(await Promise.all(icons))
    .png()
    .toBuffer();
  return write(sharp(filled), file, 90);
}
