/** Flat pictures, drawn as SVG and converted to pixels. */

const starPoints = (x: number, y: number, radius: number, hollow = 0.765): string =>
  Array.from({ length: 16 }, (_, i) => {
    const reach = i % 2 ? radius * hollow : radius;
    const angle = (i * Math.PI) / 8;
    return `${(x + Math.sin(angle) * reach).toFixed(1)},${(y - Math.cos(angle) * reach).toFixed(1)}`;
  }).join(' ');

function svg(width: number, height: number, body: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${body}</svg>`;
}

function gradient(id: string, ...colours: string[]): string {
  const stops = colours.map(
    (colour, i) => `<stop offset="${i / (colours.length - 1)}" stop-color="${colour}"/>`,
  );
  return `<linearGradient id="${id}" x2="0" y2="1">${stops.join('')}</linearGradient>`;
}

/** The traditional tile pattern of eight-pointed stars and crosses, as lines. */
function starLattice(width: number, height: number, cell: number): string {
  const stars: string[] = [];
  for (let y = cell / 2; y < height + cell; y += cell)
    for (let x = (width / 2) % cell; x < width + cell; x += cell)
      stars.push(
        `<polygon points="${starPoints(x, y, cell * 0.5)}"/><polygon points="${starPoints(x, y, cell * 0.22)}" fill="#fff" fill-opacity=".35"/>`,
      );
  return stars.join('');
}

const sheetBackground = svg(
  960,
  1440,
  `<defs>${gradient('ground', '#184a80', '#153f70', '#10294d')}
  <linearGradient id="fade" x2="0" y2="1"><stop stop-color="#fff"/><stop offset=".75" stop-color="#000"/></linearGradient>
  <mask id="top"><rect width="960" height="1440" fill="url(#fade)"/></mask></defs>
  <rect width="960" height="1440" fill="url(#ground)"/>
  <g mask="url(#top)" fill="none" stroke="#7fd4ff" stroke-width="5" stroke-linejoin="round" opacity=".17">${starLattice(960, 1440, 192)}</g>`,
);

// A game card is 220 units wide; these pictures have three pixels for each.
const cardWindow =
  'M105 15h450a90 90 0 0 1 90 90v285a90 90 0 0 1-90 90H105a90 90 0 0 1-90-90V105a90 90 0 0 1 90-90z';

const cardBack = svg(
  660,
  660,
  `<defs>${gradient('plate', '#3a8be0', '#2360b0', '#1a3f86')}</defs>
  <rect width="660" height="660" fill="url(#plate)"/>
  <g fill="none" stroke="#9fdcff" stroke-width="4" stroke-linejoin="round" opacity=".12">${starLattice(660, 660, 132)}</g>
  <path d="M0 600h660v60H0z" fill="#102a5e" opacity=".3"/>`,
);

const cardFrame = svg(
  660,
  660,
  `<defs>${gradient('rim', '#9be4ff', '#4aa5ee', '#2a6cc6', '#173c82')}</defs>
  <path d="M0 0h660v660H0z${cardWindow}" fill="url(#rim)" fill-rule="evenodd"/>
  <path d="${cardWindow}" fill="none" stroke="#12336f" stroke-width="7" opacity=".55"/>
  <path d="M18 390a87 87 0 0 0 87 87h450a87 87 0 0 0 87-87" fill="none" stroke="#ffc93c" stroke-width="10" stroke-linecap="round"/>
  <polygon points="${starPoints(330, 480, 25)}" fill="#ffc93c" stroke="#a55a1a" stroke-width="5" stroke-linejoin="round"/>`,
);

const playersBadge = svg(
  192,
  96,
  `<defs>${gradient('gold', '#ffe27a', '#ffb92a', '#f08a1c')}</defs>
  <rect x="5" y="9" width="182" height="82" rx="34" fill="#8c3f1a"/>
  <rect x="5" y="4" width="182" height="80" rx="34" fill="#b65c1c"/>
  <rect x="11" y="9" width="170" height="69" rx="29" fill="url(#gold)"/>
  <path d="M38 17h112" stroke="#fff7cf" stroke-width="6" stroke-linecap="round" opacity=".85"/>`,
);

const menu = svg(
  96,
  96,
  `<g stroke-linecap="round" stroke-width="16"><path d="M17 25h62M17 50h62M17 75h62" stroke="#a5561a" opacity=".55"/>
  <path d="M17 21h62M17 46h62M17 71h62" stroke="#fff"/></g>`,
);

const deletedMedia = svg(
  512,
  512,
  `<defs>${gradient('ground', '#a9b8ce', '#8596b1')}${gradient('card', '#f4f8ff', '#cdd9ea')}</defs>
  <rect width="512" height="512" fill="url(#ground)"/>
  <rect x="106" y="132" width="300" height="260" rx="48" fill="#6d7f9c" opacity=".45"/>
  <rect x="106" y="120" width="300" height="260" rx="48" fill="url(#card)"/>
  <path d="M134 336l70-84q12-14 24 0l44 52 30-32q12-12 24 0l52 64q-8 20-32 20H166q-24 0-32-20z" fill="#9fb0c9"/>
  <circle cx="318" cy="196" r="26" fill="#9fb0c9"/>
  <path d="M150 424L362 76" stroke="#8d9db7" stroke-width="66" stroke-linecap="round"/>
  <path d="M150 424L362 76" stroke="#f06a62" stroke-width="34" stroke-linecap="round"/>`,
);

export const vectors: Record<string, string> = {
  'src/assets/kit/sheet-background.png': sheetBackground,
  'src/assets/rooms/card-back.webp': cardBack,
  'src/assets/rooms/card-frame.webp': cardFrame,
  'src/assets/rooms/players-badge.png': playersBadge,
  'src/assets/rooms/menu.png': menu,
  'src/assets/avatars/deleted.jpg': deletedMedia,
};
