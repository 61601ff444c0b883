/**
 * The table under the cards: red felt with a woven medallion where the tricks lie.
 *
 *   npx tsx art/games/card_table.ts
 */
import { resolve } from 'node:path';
import sharp from 'sharp';
import { launchBrowser } from '../../e2e/kit/browser.ts';
import { write } from '../studio/finish.ts';

const target = resolve(
  import.meta.dirname,
  '../../src/features/game/hokm-pasoor/download/images/background.jpg',
);
const size = { width: 1080, height: 2400 };
/** Phones cut the picture at top and bottom: the middle of the tricks stays within a few pixels of this point. */
const middle = { x: 540, y: 1110 };
const gold = '#f0b45a';

const turned = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, i) => `<g transform="rotate(${(360 / count) * i})">${draw(i)}</g>`).join(
    '',
  );

/** Two squares, one turned by an eighth. */
function star(radius: number, attributes: string): string {
  const points = Array.from({ length: 16 }, (_, i) => {
    const reach = i % 2 ? radius * 0.765 : radius;
    return `${(Math.sin((i * Math.PI) / 8) * reach).toFixed(1)},${(-Math.cos((i * Math.PI) / 8) * reach).toFixed(1)}`;
  });
  return `<polygon points="${points.join(' ')}" stroke-linejoin="round" ${attributes}/>`;
}

/** A pointed petal that begins at `from` and ends at `to`, up from the origin. */
const petal = (from: number, to: number, width: number, attributes: string) =>
  `<path d="M0 ${-from}C${width} ${-from - (to - from) * 0.25} ${width} ${-from - (to - from) * 0.62} 0 ${-to}C${-width} ${-from - (to - from) * 0.62} ${-width} ${-from - (to - from) * 0.25} 0 ${-from}Z" stroke-linejoin="round" ${attributes}/>`;

const medallion = `
  <g transform="translate(${middle.x} ${middle.y})" fill="none" stroke-linejoin="round">
    ${turned(16, () => petal(214, 372, 62, `fill="#8e2233" fill-opacity=".5" stroke="${gold}" stroke-opacity=".3" stroke-width="3"`))}
    ${turned(16, () => `<circle cy="-396" r="6" fill="${gold}" fill-opacity=".34"/>`)}
    <circle r="246" fill="#7a1a2b" stroke="${gold}" stroke-opacity=".42" stroke-width="4"/>
    ${turned(16, (i) => petal(150, 232, 33, `fill="${i % 2 ? '#a02c3c' : '#8a2234'}" fill-opacity=".75"`))}
    ${star(168, `fill="#8f2436" stroke="${gold}" stroke-opacity=".4" stroke-width="3"`)}
    ${star(112, `fill="#771929" stroke="${gold}" stroke-opacity=".28" stroke-width="3"`)}
    ${star(52, `fill="${gold}" fill-opacity=".22"`)}
  </g>`;

/** A pendant above and below, as carpets have them. */
const pendants = [-1, 1]
  .map(
    (side) => `<g transform="translate(${middle.x} ${middle.y + side * 520}) scale(1 ${side})">
      ${petal(-96, 96, 74, `fill="#8e2233" fill-opacity=".5" stroke="${gold}" stroke-opacity=".3" stroke-width="3"`)}
      ${star(30, `fill="${gold}" fill-opacity=".24"`)}
    </g>`,
  )
  .join('');

const drawing = `<svg width="${size.width}" height="${size.height}" xmlns="http://www.w3.org/2000/svg">
  <defs>
    <radialGradient id="light" gradientUnits="userSpaceOnUse" cx="${middle.x}" cy="${middle.y - 60}" r="1330" gradientTransform="translate(${middle.x * 0.22} 0) scale(.78 1)">
      <stop stop-color="#b0323f"/><stop offset=".42" stop-color="#8a2132"/><stop offset="1" stop-color="#4a1018"/>
    </radialGradient>
    <pattern id="stars" width="180" height="180" patternUnits="userSpaceOnUse">
      <g fill="none" stroke="#ffd9a0" stroke-opacity=".055" stroke-width="4">
        <g transform="translate(90 90)">${star(62, '')}</g>
        ${[
          [0, 0],
          [180, 0],
          [0, 180],
          [180, 180],
        ]
          .map(([x, y]) => `<g transform="translate(${x} ${y})">${star(40, '')}</g>`)
          .join('')}
      </g>
    </pattern>
    <filter id="felt" x="0" y="0" width="100%" height="100%">
      <feTurbulence type="fractalNoise" baseFrequency=".7" numOctaves="3" seed="4"/>
      <feColorMatrix values="0 0 0 0 1  0 0 0 0 .8  0 0 0 0 .7  .5 .5 0 0 -.42"/>
    </filter>
  </defs>
  <rect width="100%" height="100%" fill="url(#light)"/>
  <rect width="100%" height="100%" fill="url(#stars)"/>
  ${pendants}${medallion}
  <rect width="100%" height="100%" filter="url(#felt)" opacity=".22"/>
</svg>`;

const browser = await launchBrowser();
try {
  const page = await browser.newPage({ viewport: size });
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${drawing}`);
  const bytes = await write(sharp(await page.screenshot()), target, 80);
  console.log(`${target}  ${Math.round(bytes / 1024)} kB`);
} finally {
  await browser.close();
}
