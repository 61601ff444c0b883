/*
 * Turns the bytes of an SVG into a canvas. The text is decoded, its natural size is read from the
 * root tag and scaled to a pixel size, and the root tag is rewritten to that size before the
 * browser decodes it. Sizing comes first because both the rewritten tag and the canvas depend on
 * the same two numbers.
 */
import { isIos } from './platform.ts';

export function makeCanvas(width: number, height: number) {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('2D canvas unavailable');
  return { canvas, context };
}

function naturalSize(svg: string): [number, number] {
  const root = svg.match(/<svg\b[^>]*/)?.[0] ?? '';
  const sizeOf = (name: string) => Number(root.match(new RegExp(`\\s${name}=["'\\s]*(-?[\\d.]*)`))?.[1]);
  let [width, height] = [sizeOf('width'), sizeOf('height')];
  // Written as a negation so that NaN, the result of a missing attribute, also leads here. Both
  // sides are then taken from the viewBox, which keeps their ratio: "0 0 24 12" gives 24 by 12.
  if (!(width > 0 && height > 0)) {
    const box = svg
      .match(/\bviewBox=["']([^"']*)/)?.[1]
      ?.trim()
      .split(/[\s,]+/);
    if (box) [width, height] = [Number(box[2]), Number(box[3])];
  }
  return [width > 0 ? width : 100, height > 0 ? height : 100];
}

/** Pixel size for rendering an SVG sharply: 256 to 2048 pixels on the longer side. */
export function svgPixelSize(svg: string, density: number, ios: boolean): [number, number] {
  const [width, height] = naturalSize(svg);
  const long = Math.max(width, height);
  const wanted = density > 0 ? Math.min(ios ? 2 : 3, density) : 2;
  // The upper bound is applied last and so wins. A 24 by 24 icon at density 3 is scaled by 256 /
  // 24 to 256 by 256; a 4000 by 1000 drawing is held to 0.512, which gives 2048 by 512.
  const scale = Math.min(Math.max(wanted, Math.max(1, 256 / long)), Math.max(2048 / long, 0.01));
  return [Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale))];
}

/** Sets the pixel size on the root element and scales the drawing to fill it. */
export function resizeSvg(svg: string, width: number, height: number): string {
  const [naturalWidth, naturalHeight] = naturalSize(svg);
  return svg.replace(/<svg\b[^>]*/, (root) => {
    const rest = root.slice('<svg'.length).replace(/\s(width|height)\s*=\s*("[^"]*"|'[^']*')/g, '');
    // Without a viewBox a new width and height would only enlarge the area around the drawing, so
    // the natural size becomes one.
    const viewBox = /\bviewBox=/.test(rest) ? '' : ` viewBox="0 0 ${naturalWidth} ${naturalHeight}"`;
    return `<svg width="${width}" height="${height}"${viewBox}${rest}`;
  });
}

async function loadImageElement(blob: Blob): Promise<HTMLImageElement> {
  const url = URL.createObjectURL(blob);
  try {
    // The await keeps the finally block from revoking the URL before the image has loaded.
    return await new Promise((resolve, reject) => {
      const image = new Image();
      image.onload = () => resolve(image);
      image.onerror = () => reject(new Error('SVG decode failed'));
      image.src = url;
    });
  } finally {
    URL.revokeObjectURL(url);
  }
}

export async function rasterizeSvg(bytes: BufferSource): Promise<HTMLCanvasElement> {
  const text = new TextDecoder().decode(bytes);
  const [width, height] = svgPixelSize(text, devicePixelRatio, isIos());
  const blob = new Blob([resizeSvg(text, width, height)], { type: 'image/svg+xml' });
  // Each fallback asks less of the browser: a resized bitmap, a plain bitmap, then an image
  // element.
  const picture = await createImageBitmap(blob, {
    resizeWidth: width,
    resizeHeight: height,
    resizeQuality: 'high',
  })
    .catch(() => createImageBitmap(blob))
    .catch(() => loadImageElement(blob));
  const { canvas, context } = makeCanvas(width, height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, width, height);
  if (picture instanceof ImageBitmap) picture.close();
  return canvas;
}
