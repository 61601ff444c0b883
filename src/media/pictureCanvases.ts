import { fetchMediaBytes, getAssetBlob, getObjectUrl, isSvgKey, mediaTypeOfKey } from './assetBytes.ts';
import { isGameAsset, loadManifest } from './mediaManifest.ts';
import { isIos } from './platform.ts';
import { runLimited } from './runLimited.ts';
import { makeCanvas, rasterizeSvg } from './svgPicture.ts';

type CanvasOverride = (key: string) => Promise<boolean>;

const canvases = new Map<string, HTMLCanvasElement>();
const decodes = new Map<string, Promise<HTMLCanvasElement>>();
let canvasOverride: CanvasOverride | null = null;

/** Called first for every picture; returns true when it has stored a canvas itself. */
export function setImageCanvasOverride(override: CanvasOverride | null) {
  canvasOverride = override;
}

export const peekImageCanvas = (key: string): HTMLCanvasElement | null => canvases.get(key) ?? null;

export function putImageCanvas(key: string, canvas: HTMLCanvasElement) {
  canvases.set(key, canvas);
}

async function decodePicture(key: string): Promise<HTMLCanvasElement> {
  if (await canvasOverride?.(key)) {
    const replaced = canvases.get(key);
    if (replaced) return replaced;
  }
  const bytes = await fetchMediaBytes(key);
  const type = mediaTypeOfKey(key);
  if (type === 'image/svg+xml' || isSvgKey(key)) return rasterizeSvg(bytes);
  const blob = getAssetBlob(key) ?? new Blob([bytes], { type });
  const bitmap = await createImageBitmap(blob, { imageOrientation: 'none' }).catch(() =>
    createImageBitmap(blob),
  );
  try {
    const { canvas, context } = makeCanvas(bitmap.width, bitmap.height);
    context.drawImage(bitmap, 0, 0);
    return canvas;
  } finally {
    bitmap.close();
  }
}

export function loadImageCanvas(key: string): Promise<HTMLCanvasElement> {
  const known = canvases.get(key);
  if (known) return Promise.resolve(known);
  const running = decodes.get(key);
  if (running) return running;
  const decode = decodePicture(key)
    .then((canvas) => {
      if (decodes.get(key) === decode) canvases.set(key, canvas);
      return canvas;
    })
    .finally(() => {
      if (decodes.get(key) === decode) decodes.delete(key);
    });
  decodes.set(key, decode);
  return decode;
}

const isPicture = (key: string, mime: string) =>
  mime.startsWith('image/') || /\.(png|jpe?g|webp|gif|svg|bmp|avif)(?=$|[?#])/i.test(key);

/**
 * Decodes a group's pictures in advance, a few at a time to keep the page responsive. Only games need canvases; for the
 * interface's pictures they would use 90 MB for nothing.
 */
export async function decodeGroupImages(groupId: string): Promise<void> {
  const group = (await loadManifest()).groups[groupId];
  const pictures = group?.assets.filter(({ key, mime }) => isPicture(key, mime)) ?? [];
  await runLimited(pictures, 4, async ({ key }) => {
    await new Promise((resolve) => setTimeout(resolve));
    getObjectUrl(key);
    if (!isGameAsset(key) || isIos() || isSvgKey(key) || mediaTypeOfKey(key) === 'image/svg+xml') return;
    // A picture that cannot be decoded stays empty.
    await loadImageCanvas(key).catch(() => {});
  });
}

/** Frees the decoded pictures of games; their files stay in memory, so the next match decodes them again. */
export function dropGameCanvases() {
  for (const key of canvases.keys()) if (isGameAsset(key)) canvases.delete(key);
  for (const key of decodes.keys()) if (isGameAsset(key)) decodes.delete(key);
}

export function forgetCanvases() {
  canvases.clear();
  decodes.clear();
}
