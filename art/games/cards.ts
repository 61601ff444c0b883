/**
 * The three card atlases: 54 cells of 164 x 224, nine in a row, each with a centred card of 140 x 200.
 *
 *   npx tsx art/games/cards.ts
 */
import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import sharp from 'sharp';
import { launchBrowser } from '../../e2e/kit/browser.ts';
import { write } from '../studio/finish.ts';

const root = resolve(import.meta.dirname, '../..');
const cell = { width: 164, height: 224, margin: 12 };
const card = { width: 140, height: 200 };
const atlas = { width: 9 * cell.width, height: 6 * cell.height };
/** Of a card in an open hand only the left quarter is free: the whole index lies in it. */
const indexMiddle = 19;
const suits = ['clubs', 'diamonds', 'hearts', 'spades'] as const;
const ranks = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'];
type Suit = (typeof suits)[number];

interface Deck {
  paper: [string, string];
  rim: string;
  dark: string;
  red: string;
  back: { field: string; light: string; soft: string; moon?: boolean };
}
const decks: Record<string, Deck> = {
  'cards-1': {
    paper: ['#ffffff', '#f6efe6'],
    rim: '#dccfd8',
    dark: '#2a2660',
    red: '#e8324a',
    back: { field: '#2d7fe0', light: '#fffdf8', soft: '#7cc4ff' },
  },
  'cards-2': {
    paper: ['#fff8e2', '#f8e2ae'],
    rim: '#eeb02a',
    dark: '#4a1440',
    red: '#cf1f3c',
    back: { field: '#a31f4d', light: '#ffc62e', soft: '#ff7a6a' },
  },
  'cards-3': {
    paper: ['#2b2868', '#1a174a'],
    rim: '#8f9df0',
    dark: '#dfe6ff',
    red: '#ff7d9c',
    back: { field: '#1d1a52', light: '#dfe6ff', soft: '#6a6be0', moon: true },
  },
};

/** SVG paths in a square of 100. */
const outlines: Record<Suit, string> = {
  hearts:
    'M50 92C22 70 6 54 6 33 6 18 17 8 30 8c9 0 16 5 20 13C54 13 61 8 70 8c13 0 24 10 24 25 0 21-16 37-44 59Z',
  diamonds: 'M50 4C59 21 72 37 86 50 72 63 59 79 50 96 41 79 28 63 14 50 28 37 41 21 50 4Z',
  spades:
    'M50 5C56 20 94 36 94 60c0 13-9 21-20 21-7 0-14-3-18-9 1 10 4 17 11 23H33c7-6 10-13 11-23-4 6-11 9-18 9C15 81 6 73 6 60 6 36 44 20 50 5Z',
  clubs:
    'M50 5a21 21 0 0 1 18 32 22 22 0 1 1-12 36c1 9 4 16 11 22H33c7-6 10-13 11-22a22 22 0 1 1-12-36A21 21 0 0 1 50 5Z',
};

function symbol(suit: Suit, x: number, y: number, size: number, colour: string, more = ''): string {
  const move = `translate(${x - size / 2} ${y - size / 2}) scale(${size / 100})`;
  return `<path transform="${move}" d="${outlines[suit]}" fill="${colour}" ${more}/>`;
}

function star(radius: number, colour: string, x = 0, y = 0): string {
  const points = Array.from({ length: 16 }, (_, i) => {
    const reach = i % 2 ? radius * 0.765 : radius;
    return `${x + Math.sin((i * Math.PI) / 8) * reach},${y - Math.cos((i * Math.PI) / 8) * reach}`;
  });
  return `<polygon points="${points.join(' ')}" fill="${colour}" stroke="${colour}" stroke-width="2" stroke-linejoin="round"/>`;
}

/** Heads of the face cards, about 60 wide and 84 high around the origin; `coat` has the suit's colour. */
const court: Record<string, (coat: string) => string> = {
  K: (coat) => `
    <path d="M-30 42c0-20 12-28 30-28s30 8 30 28Z" fill="${coat}"/>
    <ellipse cy="-2" rx="22" ry="23" fill="#ffcfa3"/>
    <path d="M-23-4C-22 22-12 32 0 32S22 22 23-4C17 6 10 5 0 5S-17 6-23-4Z" fill="#8a5236"/>
    <path d="M-6 13q6 5 12 0" stroke="#fff" stroke-width="3" fill="none" stroke-linecap="round"/>
    <path d="M-25-14-30-40-13-28 0-44 13-28 30-40 25-14Q0-7-25-14Z" fill="#ffc02a" stroke="#f0901a" stroke-width="2" stroke-linejoin="round"/>
    <circle cy="-22" r="4.5" fill="#ee3f55"/>`,
  Q: (coat) => `
    <path d="M-26-10C-32 18-30 32-24 38H24C30 32 32 18 26-10Z" fill="#4b2c3c"/>
    <path d="M-28 42c0-16 12-20 28-20s28 4 28 20Z" fill="${coat}"/>
    <ellipse cy="2" rx="20" ry="22" fill="#ffd6b0"/>
    <path d="M-21 0C-18-16-6-18 0-18S18-16 21 0C12-2 4-8 0-13-4-8-12-2-21 0Z" fill="#4b2c3c"/>
    <path d="M-6 13q6 6 12 0" stroke="#e0364f" stroke-width="3.5" fill="none" stroke-linecap="round"/>
    <path d="M-20-16-23-33-10-26 0-39 10-26 23-33 20-16Q0-23-20-16Z" fill="#ffc02a" stroke="#f0901a" stroke-width="2" stroke-linejoin="round"/>
    <circle cy="-40" r="4" fill="#15c8e8"/><circle cx="-23" cy="-34" r="3" fill="#15c8e8"/><circle cx="23" cy="-34" r="3" fill="#15c8e8"/>`,
  J: (coat) => `
    <path d="M-28 42c0-18 12-24 28-24s28 6 28 24Z" fill="${coat}"/>
    <path d="M-24-8C-27 10-24 20-19 24H19C24 20 27 10 24-8Z" fill="#c9742e"/>
    <ellipse cy="2" rx="20" ry="22" fill="#ffd6b0"/>
    <path d="M-6 13q6 5 12 0" stroke="#b8443c" stroke-width="3" fill="none" stroke-linecap="round"/>
    <path d="M-27-9C-29-30-14-36 4-36S29-26 27-9Q0-19-27-9Z" fill="#19b6c6"/>
    <path d="M-28-8Q0-19 28-8" stroke="#ffc02a" stroke-width="6" fill="none" stroke-linecap="round"/>
    <path d="M16-26C24-46 38-46 34-38S26-26 18-22Z" fill="#ff6a5f"/>`,
};
const eyes = '<circle cx="-8" cy="1" r="3" fill="#2a1c30"/><circle cx="8" cy="1" r="3" fill="#2a1c30"/>';

function sheet(deck: Deck, inside: string): string {
  const { width, height } = card;
  return `<rect x="1" y="1" width="${width - 2}" height="${height - 2}" rx="17" fill="url(#paper)" stroke="${deck.rim}" stroke-width="2"/>${inside}`;
}

function face(deck: Deck, suit: Suit, rank: string): string {
  const colour = suit === 'diamonds' || suit === 'hearts' ? deck.red : deck.dark;
  const squeeze = rank === '10' ? 0.58 : 0.84;
  const index = `<text transform="translate(${indexMiddle} 49) scale(${squeeze} 1)" fill="${colour}">${rank}</text>`;
  const head = court[rank];
  const middle = head
    ? `<g transform="translate(82 97)">${head(colour)}${eyes}</g>`
    : symbol(suit, 84, 114, rank === 'A' ? 80 : 64, colour);
  return sheet(
    deck,
    `${middle}${index}${symbol(suit, indexMiddle, 69, 25, colour)}<g transform="rotate(180 70 100)">${index}</g>`,
  );
}

function back(deck: Deck): string {
  const { field, light, soft, moon } = deck.back;
  const corners = [-1, 1].flatMap((x) => [-1, 1].map((y) => star(11, light, x * 38, y * 66)));
  const middle = moon
    ? `<path d="M14-36A38 38 0 1 0 34 20 32 32 0 1 1 14-36Z" fill="${light}"/>${star(9, light, 22, -8)}`
    : star(44, light) + star(31, soft) + star(17, light);
  const panel = `<rect x="11" y="11" width="118" height="178" rx="11" fill="${field}" stroke="${light}" stroke-width="3"/>`;
  return sheet(deck, `${panel}<g transform="translate(70 100)">${middle}${corners.join('')}</g>`);
}

/** The four suit icons; their pale border makes them visible on the dark table. */
function icons(deck: Deck): string {
  const rim = 'stroke="#fffaf2" stroke-width="13" stroke-linejoin="round" paint-order="stroke"';
  return suits
    .map((suit, i) => {
      const [x, y] = [6 + (i % 2) * 66 + 31, 6 + Math.floor(i / 2) * 96 + 46];
      const dark = deck.back.moon ? '#2a2660' : deck.dark;
      return symbol(suit, x, y, 52, suit === 'diamonds' || suit === 'hearts' ? '#e8324a' : dark, rim);
    })
    .join('');
}

function drawing(deck: Deck): string {
  const faces = suits.flatMap((suit) => ranks.map((rank) => face(deck, suit, rank)));
  const cells = [...faces, back(deck), icons(deck)].map((content, n) => {
    const x = (n % 9) * cell.width + cell.margin;
    const y = Math.floor(n / 9) * cell.height + cell.margin;
    return `<g transform="translate(${x} ${y})">${content}</g>`;
  });
  return `<svg width="${atlas.width}" height="${atlas.height}" xmlns="http://www.w3.org/2000/svg">
    <defs><linearGradient id="paper" x2="0" y2="1"><stop stop-color="${deck.paper[0]}"/><stop offset="1" stop-color="${deck.paper[1]}"/></linearGradient></defs>
    ${cells.join('')}</svg>`;
}

const font = await readFile(`${root}/node_modules/@fontsource/lalezar/files/lalezar-latin-400-normal.woff2`);
const style = `<style>
  @font-face { font-family: Index; src: url(data:font/woff2;base64,${font.toString('base64')}) }
  body { margin: 0 } svg { display: block } text { font: 54px Index; text-anchor: middle }
</style>`;
const browser = await launchBrowser();
try {
  const page = await browser.newPage({ viewport: atlas, deviceScaleFactor: 2 });
  for (const [name, deck] of Object.entries(decks)) {
    await page.setContent(style + drawing(deck));
    await page.evaluate('document.fonts.ready');
    const picture = sharp(await page.screenshot({ omitBackground: true })).resize(atlas.width, atlas.height);
    const file = `src/features/game/hokm-pasoor/download/images/${name}.png`;
    console.log(`${file}  ${Math.round((await write(picture, `${root}/${file}`, 92)) / 1024)} kB`);
  }
} finally {
  await browser.close();
}
