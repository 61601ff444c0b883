/**
 * Makes the canvases on which the other painters here, and the textures elsewhere, are drawn.
 * Sizes are rounded and kept at 1 or more, so 0.3 by 10 becomes 1 by 10; `drawImage` throws for a
 * source canvas without width or height. When there is no 2D context the painters still return
 * their canvas, only empty.
 */
export function clearCanvas(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(height));
  return canvas;
}

export function paintPlain(color: string): HTMLCanvasElement {
  const canvas = clearCanvas(2, 2);
  const context = canvas.getContext('2d');
  if (context) {
    context.fillStyle = color;
    context.fillRect(0, 0, 2, 2);
  }
  return canvas;
}

/** A disc for a picture that could not be loaded. */
export function paintPlainDisc(face: string, rim: string): HTMLCanvasElement {
  const canvas = clearCanvas(200, 222);
  const context = canvas.getContext('2d');
  if (!context) return canvas;
  // Painted from back to front: the lower rim circle shows below the upper one as the disc's side,
  // and the smaller face covers the middle.
  for (const [color, y, radius] of [
    [rim, 122, 98],
    [rim, 100, 98],
    [face, 100, 92],
  ] as const) {
    context.fillStyle = color;
    context.beginPath();
    context.arc(100, y, radius, 0, 2 * Math.PI);
    context.fill();
  }
  return canvas;
}

/** Round and soft. `stops`: colours by distance from the centre. */
export function paintGlow(size: number, stops: readonly [at: number, color: string][]): HTMLCanvasElement {
  const canvas = clearCanvas(size, size);
  const context = canvas.getContext('2d');
  if (!context) return canvas;
  // Stop 1 lies at the middle of each edge. The corners are farther out and take the last colour,
  // so it must be transparent for a round picture.
  const gradient = context.createRadialGradient(size / 2, size / 2, 0, size / 2, size / 2, size / 2);
  for (const [at, color] of stops) gradient.addColorStop(at, color);
  context.fillStyle = gradient;
  context.fillRect(0, 0, size, size);
  return canvas;
}
