// Checks sprite sheets, layered pictures and tiles, whose areas the code relies on.
import sharp from 'sharp';
import { describe, expect, it } from 'vitest';
import { uiSpriteAtlas } from '#ui/pictures/spriteAtlas.ts';
import { projectRoot } from './mediaSources.ts';

/** Alpha below this is the soft edge of a scaled picture and counts as transparent. */
const visible = 25;

/**
 * Third and fourth are a size, not the opposite corner: the first pixel to the right of an area is
 * at left + width.
 */
type Area = readonly [left: number, top: number, width: number, height: number];

/**
 * Decodes a picture once and returns helpers that close over the same pixel buffer. `ensureAlpha`
 * gives pictures without transparency a fourth channel, so the offsets below can count on four
 * bytes a pixel.
 */
async function readPixels(file: string) {
  const picture = sharp(projectRoot + file).ensureAlpha();
  const { data, info } = await picture.raw().toBuffer({ resolveWithObject: true });
  const { width, height } = info;
  const alpha = (x: number, y: number) => data[(y * width + x) * 4 + 3]!;

  /** Transparent pixels between the subject and each edge of an area. */
  function margins([left, top, areaWidth, areaHeight]: Area = [0, 0, width, height]) {
    // Starts with the largest possible margins, which each visible pixel can only lower. An area
    // without visible pixels therefore keeps its full width and height on all sides and fails the
    // tests that ask for small margins.
    const free = { left: areaWidth, top: areaHeight, right: areaWidth, bottom: areaHeight };
    for (let y = 0; y < areaHeight; y++) {
      for (let x = 0; x < areaWidth; x++) {
        if (alpha(left + x, top + y) < visible) continue;
        free.left = Math.min(free.left, x);
        free.top = Math.min(free.top, y);
        free.right = Math.min(free.right, areaWidth - 1 - x);
        free.bottom = Math.min(free.bottom, areaHeight - 1 - y);
      }
    }
    return free;
  }

  /** Number of visible pixels outside all areas. */
  function strayPixels(areas: Area[]): number {
    // One flag a pixel, so areas may touch or overlap without a pixel counting twice.
    const held = new Uint8Array(width * height);
    for (const [left, top, areaWidth, areaHeight] of areas) {
      for (let y = top; y < top + areaHeight; y++) {
        held.fill(1, y * width + left, y * width + left + areaWidth);
      }
    }
    // `i` counts pixels here, hence the step of four bytes to reach the alpha value.
    return held.reduce((count, isHeld, i) => count + Number(!isHeld && data[i * 4 + 3]! >= visible), 0);
  }

  /** Mean brightness of an area, 0 to 255. */
  function brightness([left, top, areaWidth, areaHeight]: Area): number {
    let sum = 0;
    for (let y = top; y < top + areaHeight; y++) {
      // The row starts at a pixel's first byte, so every fourth value, at `i % 4 === 3`, is alpha
      // and is left out of the sum. That is why the mean divides by three values a pixel.
      const row = data.subarray((y * width + left) * 4, (y * width + left + areaWidth) * 4);
      sum += row.reduce((all, value, i) => all + (i % 4 === 3 ? 0 : value), 0);
    }
    return sum / (areaWidth * areaHeight * 3);
  }

  return { data, width, height, alpha, margins, strayPixels, brightness };
}

it('the sprite sheet fills its places and nothing else', async () => {
  const sheet = await readPixels('src/assets/kit/ui-sprites.webp');
  const places = Object.entries(uiSpriteAtlas);
  for (const [name, place] of places) {
    const { left, top, right, bottom } = sheet.margins(place);
    // One direction is enough, because a picture keeps its proportions: a wide one may fill its
    // place from left to right and leave 20 pixels free above and below. The smaller sum is then
    // still 0.
    expect(Math.min(left + right, top + bottom), name).toBeLessThanOrEqual(4);
  }
  expect(sheet.strayPixels(places.map(([, place]) => place))).toBe(0);
});

describe.each(['textured', 'marble', 'grass', 'pixel', 'red-stone', 'classic'])('chess atlas %s', (skin) => {
  // Two rows of six crops below the board of 1024 pixels. A step of 160 with crops of 150 leaves a
  // gap of 10: the first covers x 37 to 186, the second starts at 197.
  const crops = [1029, 1189].flatMap((top) =>
    [0, 1, 2, 3, 4, 5].map((i): Area => [37 + 160 * i, top, 150, 150]),
  );
  // Both tests await this one promise, so each atlas is decoded once.
  const atlas = readPixels(`src/features/game/chess/download/${skin}-atlas.webp`);

  it('holds each piece in its own crop', async () => {
    const { margins, strayPixels } = await atlas;
    expect(strayPixels([[0, 0, 1024, 1024], ...crops])).toBe(0);
    for (const crop of crops) {
      const { left, top, right, bottom } = margins(crop);
      // The piece must span more than half of the crop's 150 pixels. A difference of 4 between the
      // sides means it stands at most 2 pixels off the centre.
      expect(left + right).toBeLessThan(75);
      expect(Math.abs(left - right)).toBeLessThanOrEqual(4);
      // The grass skin's pieces stand on the lower edge, the others lie in the middle.
      if (skin === 'grass') expect(bottom).toBeLessThanOrEqual(12);
      else expect(Math.abs(top - bottom)).toBeLessThanOrEqual(12);
    }
  });

  it('has an opaque board with light squares where the rules want them', async () => {
    const { alpha, brightness } = await atlas;
    for (let row = 0; row < 8; row++) {
      for (let column = 0; column < 7; column++) {
        // Compares neighbours instead of using a fixed brightness, so skins may have any two
        // colours. Row 0, column 0 has an even sum and must be the lighter one; row 7, column 0
        // has an odd sum and must be darker than its neighbour.
        const [here, next] = [column, column + 1].map((i) => brightness([i * 128, row * 128, 128, 128]));
        expect(here! > next!, `row ${row}, column ${column}`).toBe((row + column) % 2 === 0);
      }
    }
    for (let i = 0; i < 1024; i++)
      expect([alpha(i, 0), alpha(i, 1023), alpha(i, i)]).toEqual([255, 255, 255]);
  });
});

// The name serves the title only; the number picks the file, so `royal` reads `cards-2.png`.
it.each(['classic', 'royal', 'midnight'].map((deck, i) => [deck, i + 1]))(
  'card deck %s',
  async (_, number) => {
    const deck = await readPixels(`src/features/game/hokm-pasoor/download/images/cards-${number}.png`);
    // Nine cards a row, each 140 by 200 with 12 pixels around it, which gives steps of 164 and
    // 224. The last card, n = 52, is in column 7 of row 5, at 1160, 1132.
    const cards = Array.from(
      { length: 53 },
      (_, n): Area => [(n % 9) * 164 + 12, Math.floor(n / 9) * 224 + 12, 140, 200],
    );
    // Four suit signs, two by two, share the place to the right of the last card.
    const suits = [1138, 1234].flatMap((top) => [1330, 1396].map((left): Area => [left, top, 62, 92]));
    for (const card of cards) {
      expect(deck.margins(card)).toEqual({ left: 0, top: 0, right: 0, bottom: 0 });
      expect(deck.alpha(card[0], card[1]), 'a rounded corner').toBe(0);
    }
    // An empty area would report 62 here, so this also proves that the sign is there.
    for (const suit of suits) expect(deck.margins(suit).left).toBeLessThan(12);
    expect(deck.strayPixels([...cards, ...suits])).toBe(0);
  },
);

it.each(['xp-miner-1', 'xp-miner-2', 'gem-miner-1'])('%s does not jump when it fills', async (miner) => {
  const stages = await Promise.all(
    ['empty', 'half', 'full'].map((stage) => readPixels(`src/assets/castle/${miner}-${stage}.png`)),
  );
  // `Promise.all` keeps the order of the names, so the empty stage comes first.
  const [empty, ...filled] = stages.map(({ margins }) => margins());
  for (const stage of filled) {
    // Only the contents may rise above the rim.
    for (const side of ['left', 'right', 'bottom'] as const) {
      expect(Math.abs(stage[side] - empty![side]), side).toBeLessThanOrEqual(2);
    }
  }
});

it.each([1, 2, 3, 4, 5, 6, 7, 8])('mascot %i ends at the bottom only', async (mood) => {
  const { alpha, width, height, margins } = await readPixels(`src/assets/kit/mascot-${mood}.png`);
  expect(margins().bottom).toBe(0);
  for (let i = 0; i < width; i++) expect(alpha(i, 0), 'upper edge').toBeLessThan(visible);
  // Leaves out the bottom row, where the mascot may reach the corners.
  for (let i = 0; i < height - 1; i++)
    expect(Math.max(alpha(0, i), alpha(width - 1, i)), 'sides').toBeLessThan(visible);
});

it.each([
  ['horizontal', 1, 0],
  ['vertical', 0, 1],
])('the body of a %s wall can be stretched', async (direction, alongX, alongY) => {
  const file = `src/features/game/quoridor/download/images/wall_${direction}_center.png`;
  const { data, width, height } = await readPixels(file);
  const pixel = (x: number, y: number) => data.subarray((y * width + x) * 4, (y * width + x) * 4 + 4);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      // Along the stretched direction each pixel must equal the first one of its row or column, in
      // all four channels. For the horizontal wall, pixel (5, 3) is compared with (0, 3); for the
      // vertical one with (5, 0).
      expect(pixel(x, y).equals(pixel(alongX ? 0 : x, alongY ? 0 : y)), `${x}, ${y}`).toBe(true);
    }
  }
});
