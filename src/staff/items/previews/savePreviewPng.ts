declare global {
  interface Window {
    /** Missing in browsers without it and on pages without a secure connection. */
    showSaveFilePicker?: (options: {
      suggestedName: string;
      id: string;
      types: { description: string; accept: Record<string, string[]> }[];
    }) => Promise<FileSystemFileHandle>;
  }
}

/** Side of an exported character picture, in pixels. */
export const previewPngSize = 200;

export function drawSquareCanvas(source: CanvasImageSource, side: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = side;
  canvas.height = side;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('canvas 2d unavailable');
  context.imageSmoothingEnabled = true;
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, 0, 0, side, side);
  return canvas;
}

const canvasToPngBlob = (canvas: HTMLCanvasElement) =>
  new Promise<Blob>((resolve, reject) => {
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('png encode failed'))), 'image/png');
  });

/** Saves the frame that is on screen now, wherever the user chooses to. */
export async function savePreviewPng(canvas: HTMLCanvasElement, fileName: string) {
  const square = drawSquareCanvas(canvas, previewPngSize);
  if (!window.showSaveFilePicker) throw new Error('مرورگر از انتخاب مسیر ذخیره پشتیبانی نمی‌کند');
  const file = await window.showSaveFilePicker({
    suggestedName: fileName,
    id: 'table-arena-shop-preview',
    types: [{ description: 'PNG', accept: { 'image/png': ['.png'] } }],
  });
  const picture = await canvasToPngBlob(square);
  const stream = await file.createWritable();
  await stream.write(picture);
  await stream.close();
}
