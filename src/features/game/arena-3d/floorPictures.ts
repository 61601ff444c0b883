/*
 * Paints the floor and water textures on canvases, so no image files are needed. Each painter
 * hands a drawing function to a common helper, which scales the brush to scene units and wraps the
 * canvas as a texture. Shapes take two steps: a trace function leaves a path on the brush, and the
 * fill that follows paints it. Painters also choose the wrapping, which the repeats set by their
 * callers rely on.
 */
import { CanvasTexture, MirroredRepeatWrapping, RepeatWrapping, SRGBColorSpace } from 'three';
import { createRandom } from '#rules/random.ts';

type Brush = CanvasRenderingContext2D;

const stone = '#ffe9c4';
const clay = '#f0a878';
const joint = '#fff6e4';
const turquoise = '#18a9b8';
const cobalt = '#1d5fa8';
const gold = '#f2b83c';

/** Inner radius of the Persian star whose outer radius is 1: two squares, one turned by 45 degrees. */
const starWaist = 0.765;

/**
 * Corners alternate between the tip radius and the waist: 8 points give 16 corners, 22.5 degrees
 * apart. The first tip points right, and the path is left open for a later fill.
 */
function traceStar(brush: Brush, x: number, y: number, radius: number, points = 8, waist = starWaist) {
  brush.beginPath();
  for (let corner = 0; corner < 2 * points; corner += 1) {
    const reach = corner % 2 === 0 ? radius : radius * waist;
    const angle = (corner * Math.PI) / points;
    brush.lineTo(x + reach * Math.cos(angle), y + reach * Math.sin(angle));
  }
  brush.closePath();
}

/**
 * Strokes at once, unlike the star, and around the origin, which is the medallion's centre.
 */
function traceRing(brush: Brush, radius: number, width: number, color: string) {
  brush.beginPath();
  brush.arc(0, 0, radius, 0, 2 * Math.PI);
  brush.lineWidth = width;
  brush.strokeStyle = color;
  brush.stroke();
}

/**
 * Paints whatever path was traced last. The edge is centred on the outline, so half its width lies
 * outside the shape; null leaves it out.
 */
function fill(brush: Brush, color: string, edge: string | null = joint, width = 0.03) {
  brush.fillStyle = color;
  brush.fill();
  if (!edge) return;
  brush.lineWidth = width;
  brush.strokeStyle = edge;
  brush.stroke();
}

/** A star that stands out a little from the floor, lit from above. */
function layStar(brush: Brush, x: number, y: number, radius: number, color: string) {
  // A darker star a little lower and to the right; the next one covers all but a thin shadow along
  // its lower edges.
  traceStar(brush, x + radius * 0.012, y + 0.03, radius);
  fill(brush, '#c97f5c', null);
  traceStar(brush, x, y, radius);
  // The highlight fades out over the upper 35% of the star.
  const light = brush.createLinearGradient(x, y - radius, x, y + radius);
  light.addColorStop(0, '#fffaf0');
  light.addColorStop(0.35, color);
  light.addColorStop(1, color);
  brush.fillStyle = light;
  brush.fill();
}

/** Draws in units of the scene. */
function paint(
  units: [width: number, height: number],
  pixels: [number, number],
  draw: (brush: Brush) => void,
) {
  const canvas = document.createElement('canvas');
  [canvas.width, canvas.height] = pixels;
  const brush = canvas.getContext('2d');
  if (!brush) throw new Error('The browser gives no canvas for the floor');
  // After this, one brush unit is one scene unit: paving gets 1024 / 4 = 256 pixels for each.
  brush.scale(pixels[0] / units[0], pixels[1] / units[1]);
  draw(brush);
  const texture = new CanvasTexture(canvas);
  // Canvas colours are sRGB; unmarked, they would be taken as linear and look too pale.
  texture.colorSpace = SRGBColorSpace;
  // Keeps the pattern sharp where the floor is seen at a flat angle.
  texture.anisotropy = 8;
  return texture;
}

/** Stars and crosses, four by four units with a star every two. */
export function paintPaving() {
  const texture = paint([4, 4], [1024, 1024], (brush) => {
    brush.fillStyle = clay;
    brush.fillRect(0, 0, 4, 4);
    const tones = [stone, '#ffe4b8', '#ffecca', '#ffe6bf'];
    for (const [number, tone] of tones.entries()) {
      // Centres at 1 and 3 on both axes, so number 2 lies at (1, 3). The spacing stays two units
      // across the picture's edges, which makes it tile.
      const [x, y] = [1 + 2 * (number % 2), 1 + 2 * Math.floor(number / 2)];
      traceStar(brush, x, y, 1);
      layStar(brush, x, y, 0.965, tone);
      traceStar(brush, x, y, 0.6);
      fill(brush, '#ffd698', '#e8b27c', 0.025);
      traceStar(brush, x, y, 0.27);
      fill(brush, '#2fb4bb', '#fff6e4', 0.04);
    }
  });
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  return texture;
}

/** A quarter of the round mosaic in the middle; its centre is the picture's upper left corner. */
export function paintMedallion(radius: number) {
  const texture = paint([radius, radius], [1024, 1024], (brush) => {
    // Draws a full circle, of which the canvas keeps one quarter. Later shapes cover earlier ones,
    // so the order must run from the rim inwards.
    const disc = (size: number, color: string) => {
      brush.beginPath();
      brush.arc(0, 0, size, 0, 2 * Math.PI);
      fill(brush, color, null);
    };
    brush.fillStyle = gold;
    // Also fills the corner outside the circle, which the round mesh cuts off.
    brush.fillRect(0, 0, radius, radius);
    disc(radius - 0.13, cobalt);
    // The half step keeps the petals clear of the edges where the picture is mirrored. With a
    // radius of 4.77 they sit at 4.29, midway in the blue band from 3.94 to 4.64.
    for (let petal = 0; petal < 32; petal += 1) {
      const angle = ((petal + 0.5) * Math.PI) / 16;
      traceStar(brush, (radius - 0.48) * Math.cos(angle), (radius - 0.48) * Math.sin(angle), 0.2);
      fill(brush, petal % 2 ? '#ffe9b0' : '#7fe0dc', null);
    }
    disc(radius - 0.83, gold);
    disc(radius - 0.9, stone);
    // Stars of 16 and 8 points are symmetrical about both axes, so the four mirrored quarters join
    // without a seam.
    traceStar(brush, 0, 0, radius - 0.95, 16, 0.8);
    fill(brush, turquoise, gold, 0.05);
    traceStar(brush, 0, 0, radius - 1.75, 16, 0.8);
    fill(brush, '#8fe0d8', gold, 0.04);
    traceStar(brush, 0, 0, 2.3);
    fill(brush, cobalt, gold, 0.06);
    traceStar(brush, 0, 0, 1.62);
    fill(brush, stone, gold, 0.05);
    traceStar(brush, 0, 0, 1.05);
    fill(brush, turquoise, gold, 0.05);
    disc(0.42, gold);
    disc(0.32, stone);
    traceRing(brush, 0.2, 0.05, cobalt);
  });
  texture.wrapS = MirroredRepeatWrapping;
  texture.wrapT = MirroredRepeatWrapping;
  return texture;
}

/** Two units of the border; the platform's edge is above. */
export function paintBorder(width: number) {
  const texture = paint([2, width], [512, 256], (brush) => {
    brush.fillStyle = turquoise;
    brush.fillRect(0, 0, 2, width);
    brush.fillStyle = '#fff0d2';
    brush.fillRect(0, 0, 2, 0.14);
    brush.fillStyle = gold;
    brush.fillRect(0, 0.42, 2, 0.06);
    brush.fillRect(0, width - 0.06, 2, 0.06);
    // The stars at 0 and 2 are cut in half by the edges and become whole when the picture repeats.
    // Their centre, 0.66 for a width of 0.9, is midway between the gold lines.
    for (const x of [0, 1, 2]) {
      traceStar(brush, x, (0.48 + width) / 2 - 0.03, 0.2);
      fill(brush, '#fff0d2', null);
    }
    for (const x of [0.5, 1.5]) {
      brush.beginPath();
      brush.arc(x, (0.48 + width) / 2 - 0.03, 0.07, 0, 2 * Math.PI);
      fill(brush, gold, null);
    }
  });
  // Repeats along the border alone; across it the picture fits exactly once.
  texture.wrapS = RepeatWrapping;
  return texture;
}

/** Twelve by twelve units of water with glints. */
export function paintWater() {
  const size = 12;
  const texture = paint([size, size], [512, 512], (brush) => {
    brush.fillStyle = '#35b7bd';
    brush.fillRect(0, 0, size, size);
    brush.lineCap = 'round';
    const random = createRandom(12);
    for (let wave = 0; wave < 46; wave += 1) {
      const [x, y, length] = [random() * size, random() * size, 0.35 + random() * 0.6];
      // Every third wave is lighter.
      brush.strokeStyle = wave % 3 ? '#5fd0cd' : '#b8f1e6';
      brush.lineWidth = 0.07 + random() * 0.07;
      // Waves that cross an edge go on at the opposite one.
      for (const [shiftX, shiftY] of [
        [0, 0],
        [size, 0],
        [0, size],
        [size, size],
      ] as const) {
        brush.beginPath();
        // With y pointing down, these angles cut the upper arc from a flat ellipse, which looks
        // like a crest.
        brush.ellipse(x - shiftX, y - shiftY, length, length * 0.35, 0, Math.PI * 1.15, Math.PI * 1.85);
        brush.stroke();
      }
    }
  });
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  return texture;
}
