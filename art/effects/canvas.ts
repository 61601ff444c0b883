import sharp from 'sharp';

/** Red, green, blue, opacity: 0 to 1. */
export type Paint = readonly [number, number, number, number];

export interface Picture {
  width: number;
  height: number;
  /** The colour at a point; x and y run from -1 to 1 in a cell, y upwards. */
  cells: readonly ((x: number, y: number) => Paint)[];
  columns: number;
}

/** Supersampling: sampled points for each pixel in each direction. */
const samples = 3;

/** Renders a sprite sheet with antialiasing. Returns a PNG data URL. */
export async function paintSheet({ width, height, cells, columns }: Picture): Promise<string> {
  const rows = cells.length / columns;
  const pixels = Buffer.alloc(width * columns * height * rows * 4);
  for (const [cell, paint] of cells.entries()) {
    for (let row = 0; row < height; row += 1) {
      for (let column = 0; column < width; column += 1) {
        const left = (cell % columns) * width + column;
        const top = Math.floor(cell / columns) * height + row;
        pixels.set(paintPixel(paint, column, row, width, height), (top * width * columns + left) * 4);
      }
    }
  }
  const raw = { width: width * columns, height: height * rows, channels: 4 as const };
  const file = await sharp(pixels, { raw }).png({ palette: true, quality: 90, effort: 10 }).toBuffer();
  return `data:image/png;base64,${file.toString('base64')}`;
}

function paintPixel(
  paint: (x: number, y: number) => Paint,
  column: number,
  row: number,
  width: number,
  height: number,
): number[] {
  const sum = [0, 0, 0, 0];
  for (let sample = 0; sample < samples ** 2; sample += 1) {
    const x = ((column + ((sample % samples) + 0.5) / samples) / width) * 2 - 1;
    const y = 1 - ((row + (Math.floor(sample / samples) + 0.5) / samples) / height) * 2;
    const [red, green, blue, opacity] = paint(x, y);
    sum[0]! += red * opacity;
    sum[1]! += green * opacity;
    sum[2]! += blue * opacity;
    sum[3]! += opacity;
  }
  const opacity = sum[3]!;
  const colors = sum.slice(0, 3).map((value) => (opacity > 0 ? (value / opacity) * 255 : 255));
  return [...colors, (opacity / samples ** 2) * 255].map(Math.round);
}
