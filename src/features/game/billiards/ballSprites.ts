import { BallSphereRenderer } from '#board-kit/ball/ballSphere.ts';
import { billiardsBallRadius } from '#rules/billiards/billiards.ts';

const ivory = '#fff7dc';
/** By number; a striped ball has the colour of the solid one eight numbers below. */
const billiardsBallColors = [
  ivory,
  '#ffc127',
  '#2258c4',
  '#de342e',
  '#7946bd',
  '#f87925',
  '#21874f',
  '#a82a40',
  '#191a20',
] as const;

const textureWidth = 384;
const textureHeight = 192;

function createCanvas(width: number, height: number) {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('2d context unavailable for a billiards ball');
  return { canvas, context };
}

/** The surface of a ball as an equirectangular picture. */
function drawBallTexture(number: number): HTMLCanvasElement {
  const { canvas, context } = createCanvas(textureWidth, textureHeight);
  const isStriped = number > 8;
  const color = billiardsBallColors[isStriped ? number - 8 : number] ?? ivory;
  context.fillStyle = isStriped ? ivory : color;
  context.fillRect(0, 0, textureWidth, textureHeight);
  if (isStriped) {
    context.fillStyle = color;
    context.fillRect(0, 60, textureWidth, 72);
  }
  if (number === 0) return canvas;
  context.font = 'bold 35px Arial, sans-serif';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  for (const x of [0, textureWidth / 2, textureWidth]) {
    context.save();
    // The renderer shows the middle of the texture upside down.
    context.translate(x, textureHeight / 2);
    context.rotate(Math.PI);
    context.fillStyle = '#fff8de';
    context.beginPath();
    context.arc(0, 0, 28, 0, 2 * Math.PI);
    context.fill();
    context.fillStyle = '#171819';
    context.fillText(String(number), 0, 2);
    context.restore();
  }
  return canvas;
}

/** A ball that shows its number. */
export function createBilliardsBallSprite(number: number): BallSphereRenderer {
  const sprite = new BallSphereRenderer();
  sprite.setEquirectTexture(drawBallTexture(number));
  sprite.accumulateRoll(0, (billiardsBallRadius * Math.PI) / 2, billiardsBallRadius);
  sprite.redraw();
  return sprite;
}

const layerSize = 96;

/** A canvas whose unit is `unit` pixels, with the origin in its middle. */
function createBallLayer(unit: number) {
  const layer = createCanvas(layerSize, layerSize);
  layer.context.translate(layerSize / 2, layerSize / 2);
  layer.context.scale(unit, unit);
  return layer;
}

/** Four radii wide: a long soft shadow away from the light, and a dark one under the ball. */
export function createBilliardsBallShadow(): HTMLCanvasElement {
  const { canvas, context } = createBallLayer(layerSize / 4);
  const long = context.createRadialGradient(0.25, -0.32, 0.2, 0.25, -0.32, 1.35);
  long.addColorStop(0, 'rgba(4,15,13,0.66)');
  long.addColorStop(0.55, 'rgba(4,15,13,0.48)');
  long.addColorStop(1, 'rgba(4,15,13,0)');
  const close = context.createRadialGradient(0, 0, 0.48, 0, 0, 1.12);
  close.addColorStop(0, 'rgba(0,9,8,0.77)');
  close.addColorStop(1, 'rgba(0,9,8,0)');
  for (const fill of [long, close]) {
    context.fillStyle = fill;
    context.fillRect(-2, -2, 4, 4);
  }
  return canvas;
}

/** Polish over a ball of the same size: the lamp's reflection, a darker edge, and light from the cloth. */
export function createBilliardsBallGloss(): HTMLCanvasElement {
  const { canvas, context } = createBallLayer(layerSize / 2);
  context.beginPath();
  context.arc(0, 0, 1, 0, 2 * Math.PI);
  context.clip();
  const edge = context.createRadialGradient(-0.16, 0.2, 0.6, 0, 0, 1);
  edge.addColorStop(0, 'rgba(6,14,26,0)');
  edge.addColorStop(1, 'rgba(6,14,26,0.28)');
  const lamp = context.createRadialGradient(-0.3, 0.36, 0, -0.3, 0.36, 0.42);
  lamp.addColorStop(0, 'rgba(255,255,255,0.95)');
  lamp.addColorStop(0.35, 'rgba(255,255,255,0.6)');
  lamp.addColorStop(1, 'rgba(255,255,255,0)');
  for (const fill of [edge, lamp]) {
    context.fillStyle = fill;
    context.fillRect(-1, -1, 2, 2);
  }
  return canvas;
}
