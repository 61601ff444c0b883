import type { Scene } from 'phaser';
import { footballDiscShadowKey, footballDiscTextureKey } from '#cosmetics/footballArt.ts';
import { clearCanvas } from './paint.ts';

/** The round top of a disc in its picture, as fractions of the picture's width and height. */
export const discFace = { x: 0.5, y: 100 / 222, diameter: 0.92 };

/** Texture keys of one disc, made for one size. */
export interface DiscArt {
  body: string;
  /** The round top alone, which can be turned. */
  face: string;
  shadow: string;
  /** Lies under the disc and shines out beside it. */
  glow: string;
  /** Size of `body` in canvas pixels. */
  width: number;
  height: number;
}

interface Shade {
  color: string;
  x: number;
  y: number;
  blur: number;
  /** Factor on the height. */
  squeeze: number;
}

/** Lengths as fractions of the disc's width. The light comes from the upper left. */
const castShade: Shade = { color: 'rgb(0 0 0 / 0.38)', x: 0.125, y: 0.15, blur: 0.07, squeeze: 0.9 };
const contactShade: Shade = { color: 'rgb(0 0 0 / 0.62)', x: 0, y: 0.04, blur: 0.045, squeeze: 1 };
/** White, with an edge in the opponent's colour for light pitches. */
const glowShades: readonly Shade[] = [
  ...Array<Shade>(4).fill({ color: '#e11d48', x: 0, y: 0, blur: 0.1, squeeze: 1 }),
  ...Array<Shade>(5).fill({ color: '#fff', x: 0, y: 0, blur: 0.045, squeeze: 1 }),
];

/** Draws only the shadow of a picture around the canvas's centre. */
function drawShade(canvas: HTMLCanvasElement, picture: HTMLCanvasElement, width: number, shade: Shade) {
  const context = canvas.getContext('2d');
  if (!context) return;
  const height = (picture.height * width) / picture.width;
  // The picture itself is drawn beside the canvas.
  const aside = 2 * canvas.width;
  context.save();
  context.translate(canvas.width / 2, canvas.height / 2);
  context.scale(1, shade.squeeze);
  context.shadowColor = shade.color;
  context.shadowBlur = 2 * shade.blur * width;
  context.shadowOffsetX = aside + shade.x * width;
  context.shadowOffsetY = shade.y * width;
  context.drawImage(picture, -width / 2 - aside, -height / 2, width, height);
  context.restore();
}

/**
 * Makes the textures of a disc in the size in which they are drawn: scaled by the graphics hardware, the fine picture
 * would flicker while it moves. `name`: the disc's item, or its colour.
 */
export function makeDiscArt(
  { textures }: Scene,
  name: string,
  picture: HTMLCanvasElement,
  size: number,
): DiscArt {
  const width = Math.max(4, Math.round(size));
  const height = Math.round((picture.height * width) / picture.width);
  const body = `${footballDiscTextureKey(name)}-${width}`;
  const art: DiscArt = {
    body,
    face: `${body}-spinning-face`,
    shadow: `${footballDiscShadowKey(name)}-${width}`,
    glow: `${body}-glow`,
    width,
    height,
  };
  if (textures.exists(art.body)) return art;

  const paint = (key: string, w: number, h: number, draw: (canvas: HTMLCanvasElement) => void) => {
    const canvas = clearCanvas(w, h);
    draw(canvas);
    textures.addCanvas(key, canvas);
  };
  // A transparent border smooths the edges.
  paint(art.body, width + 2, height + 2, (canvas) => {
    canvas.getContext('2d')?.drawImage(picture, 1, 1, width, height);
  });
  const diameter = Math.ceil(discFace.diameter * width);
  paint(art.face, diameter + 2, diameter + 2, (canvas) => {
    const context = canvas.getContext('2d');
    if (!context) return;
    const middle = canvas.width / 2;
    context.arc(middle, middle, diameter / 2, 0, 2 * Math.PI);
    context.clip();
    context.drawImage(picture, middle - discFace.x * width, middle - discFace.y * height, width, height);
  });
  paint(art.shadow, 2 * width, 2 * width, (canvas) => {
    drawShade(canvas, picture, width, castShade);
    drawShade(canvas, picture, width, contactShade);
  });
  paint(art.glow, 2 * width, 2 * width, (canvas) => {
    for (const shade of glowShades) drawShade(canvas, picture, width, shade);
  });
  return art;
}
