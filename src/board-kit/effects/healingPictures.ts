/*
 * Draws the pictures of the healing effect on canvases and returns them as PNG data URLs. Each
 * drawing function paints in fixed pixel coordinates that must match the size passed to
 * `drawPicture`: 512 for the ring, 64 for the others. The ring alone uses random numbers; the
 * other pictures are the same whatever the seed.
 */
import type { Random } from '#rules/random.ts';

type Draw = (context: CanvasRenderingContext2D) => void;
type ColorStop = [place: number, color: string];

function drawPicture(size: number, draw: Draw): string {
  const canvas = document.createElement('canvas');
  canvas.width = size;
  canvas.height = size;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser draws no pictures');
  draw(context);
  return canvas.toDataURL('image/png');
}

function addStops(gradient: CanvasGradient, stops: readonly ColorStop[]): CanvasGradient {
  for (const [place, color] of stops) gradient.addColorStop(place, color);
  return gradient;
}

/**
 * Takes nine random numbers for each of the 240 strokes, 2160 in all. Changing either count shifts
 * the sequence for whatever uses `random` afterwards.
 */
const drawRing =
  (random: Random): Draw =>
  (context) => {
    // The glow ends at radius 242, short of the edge at 256, so the square outline of the picture
    // does not show.
    context.fillStyle = addStops(context.createRadialGradient(256, 256, 0, 256, 256, 242), [
      [0, 'rgba(36, 234, 90, .13)'],
      [0.59, 'rgba(43, 240, 69, .08)'],
      [0.72, 'rgba(66, 255, 93, .49)'],
      [0.8, 'rgba(38, 241, 73, .29)'],
      [1, 'rgba(36, 234, 90, 0)'],
    ]);
    context.fillRect(0, 0, 512, 512);
    for (let stroke = 0; stroke < 240; stroke += 1) {
      const start = 2 * Math.PI * random();
      const radius = 157 + 54 * random();
      const x = 252 + 8 * random();
      const y = 252 + 8 * random();
      const otherRadius = radius * (0.97 + 0.04 * random());
      const tilt = Math.PI * random();
      context.beginPath();
      // Arcs span 0.04 to 1.29 radians. The largest radius is about 213 around a centre of at most
      // 260, so the strokes stay inside the 512 pixels.
      context.ellipse(x, y, radius, otherRadius, tilt, start, start + 0.04 + 1.25 * random());
      context.lineWidth = 0.5 + 2.5 * random();
      context.strokeStyle = `rgba(102, 255, 104, ${0.04 + 0.25 * random()})`;
      context.stroke();
    }
  };

const drawColumn: Draw = (context) => {
  // Runs from the bottom edge to the top, so the light is strongest at the foot and gone at the
  // upper end.
  context.fillStyle = addStops(context.createLinearGradient(0, 64, 0, 0), [
    [0, 'rgba(62, 255, 93, .34)'],
    [0.16, 'rgba(57, 253, 100, .20)'],
    [0.52, 'rgba(45, 244, 113, .065)'],
    [1, 'rgba(37, 235, 124, 0)'],
  ]);
  context.fillRect(0, 0, 64, 64);
};

const drawPlus: Draw = (context) => {
  // Assigning to the context calls its setters, so this has to come before `stroke`.
  Object.assign(context, {
    lineCap: 'round',
    lineWidth: 9,
    strokeStyle: '#a4ff91',
    shadowColor: '#61ff7e',
    shadowBlur: 14,
  });
  // The arms reach from 13 to 51 and the round ends add 4.5, which leaves 8.5 pixels on each side
  // for the glow.
  context.beginPath();
  context.moveTo(32, 13);
  context.lineTo(32, 51);
  context.moveTo(13, 32);
  context.lineTo(51, 32);
  context.stroke();
};

const drawCircle: Draw = (context) => {
  Object.assign(context, { lineWidth: 5, strokeStyle: '#9bff75', shadowColor: '#56ff8a', shadowBlur: 10 });
  context.beginPath();
  context.arc(32, 32, 18, 0, 2 * Math.PI);
  context.stroke();
};

const drawBlur: Draw = (context) => {
  // Reaches zero at radius 32, where the circle touches the edges; the corners beyond take the
  // last, transparent colour.
  context.fillStyle = addStops(context.createRadialGradient(32, 32, 0, 32, 32, 32), [
    [0, 'rgba(183, 255, 112, 1)'],
    [0.22, 'rgba(103, 255, 92, .57)'],
    [1, 'rgba(28, 235, 109, 0)'],
  ]);
  context.fillRect(0, 0, 64, 64);
};

const drawStreak: Draw = (context) => {
  // Covers the same 4 to 60 as the rectangle, so both ends fade out; the brightest point is near y
  // = 24.
  context.fillStyle = addStops(context.createLinearGradient(0, 4, 0, 60), [
    [0, 'rgba(47, 255, 133, 0)'],
    [0.36, '#aaffaf'],
    [1, 'rgba(55, 255, 156, 0)'],
  ]);
  Object.assign(context, { shadowColor: '#51ff97', shadowBlur: 12 });
  context.fillRect(27, 4, 10, 56);
};

/** Data URLs by name. Call it before other uses of `random`, so that the following particles are always the same. */
export const drawHealingPictures = (random: Random) => ({
  ring: drawPicture(512, drawRing(random)),
  column: drawPicture(64, drawColumn),
  plus: drawPicture(64, drawPlus),
  circle: drawPicture(64, drawCircle),
  blur: drawPicture(64, drawBlur),
  streak: drawPicture(64, drawStreak),
});
