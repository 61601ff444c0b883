import { writeFileSync } from 'node:fs';
import {
  dotLottie,
  fill,
  frameRate,
  group,
  moving,
  outline,
  type Point,
  part,
  roundedSquare,
  type Shape,
  type Stops,
  stroke,
} from './lottie.ts';

// The borders of the plain frames extend from 184 to 250 px from the centre, those of the item frames from 194.
const rim = { half: 217, radius: 112 };
const itemRim = { half: 220, radius: 92 };

const folder = new URL('../../src/assets/avatars/', import.meta.url);

function band(stops: Stops, width: number, shape = rim): Shape {
  return group([roundedSquare(shape.half, shape.radius), stroke(stops, width)]);
}

/** A thin highlight on an edge of the border, `inset` px from its centre line. */
function edge(
  colour: string,
  inset: number,
  width: number,
  start: number,
  end: number,
  opacity: number,
): Shape {
  const line = roundedSquare(rim.half - inset, rim.radius - inset);
  return group([
    line,
    part(start, end),
    stroke(
      [
        [0, colour],
        [1, colour],
      ],
      width,
      opacity,
    ),
  ]);
}

function metal(dark: string, body: Stops, light: string): Shape[] {
  return [
    edge(light, -19, 7, 66, 92, 85),
    edge(light, -19, 7, 95, 98, 85),
    edge(dark, 21, 7, 66, 92, 45),
    edge(light, 22, 5, 16, 42, 60),
    band(body, 50),
    band(
      [
        [0, dark],
        [1, dark],
      ],
      64,
    ),
  ];
}

function sparkle(radius: number): Shape {
  const points = Array.from({ length: 8 }, (_, i): Point => {
    const reach = i % 2 ? radius * 0.24 : radius;
    return [Math.sin((i * Math.PI) / 4) * reach, -Math.cos((i * Math.PI) / 4) * reach];
  });
  return outline(points);
}

function eightPointedStar(radius: number): Shape {
  const points = Array.from({ length: 16 }, (_, i): Point => {
    const reach = i % 2 ? radius * 0.765 : radius;
    return [Math.sin((i * Math.PI) / 8) * reach, -Math.cos((i * Math.PI) / 8) * reach];
  });
  return outline(points);
}

function premium(): { shapes: Shape[]; frames: number } {
  const frames = 3 * frameRate;
  const light: Stops = [
    [0, '#ffffff'],
    [1, '#ffffff'],
  ];
  // Seven strokes, each shorter and thinner than the one below, look like one soft light.
  const running = Array.from({ length: 7 }, (_, i) => {
    const length = 3 + i * 2;
    return group([
      roundedSquare(rim.half, rim.radius),
      part(
        0,
        length,
        moving([
          [0, [-length * 1.8]],
          [frames, [360 - length * 1.8]],
        ]),
      ),
      stroke(light, 8 + i * 5, i ? 26 - i * 2 : 90),
    ]);
  });
  const twinkles = [
    { at: [-196, -178] as const, start: 6 },
    { at: [204, -120] as const, start: 36 },
    { at: [168, 204] as const, start: 62 },
  ].map(({ at, start }) =>
    group([sparkle(34), fill(light, [0, -30], [0, 30])], {
      at,
      scale: moving([
        [0, [0, 0]],
        [start, [0, 0]],
        [start + 10, [100, 100]],
        [start + 22, [0, 0]],
        [frames, [0, 0]],
      ]),
    }),
  );
  const jewel = (at: Point, size: number) => [
    group(
      [
        eightPointedStar(size * 0.56),
        fill(
          [
            [0, '#e2fdff'],
            [0.5, '#2fdcf5'],
            [1, '#1086d8'],
          ],
          [-12, -18],
          [12, 18],
        ),
      ],
      { at },
    ),
    group(
      [
        eightPointedStar(size),
        fill(
          [
            [0, '#fff0a0'],
            [0.5, '#f9b51c'],
            [1, '#d0691a'],
          ],
          [-16, -26],
          [16, 26],
        ),
      ],
      { at },
    ),
    group(
      [
        eightPointedStar(size + 5),
        fill(
          [
            [0, '#a2501b'],
            [1, '#8a3a1c'],
          ],
          [0, -30],
          [0, 30],
        ),
      ],
      { at },
    ),
  ];
  const gold = metal(
    '#a2501b',
    [
      [0, '#fff0a0'],
      [0.35, '#ffc52e'],
      [0.7, '#f39a1b'],
      [1, '#ffd65c'],
    ],
    '#fffbdc',
  );
  return {
    shapes: [...twinkles, ...jewel([0, -214], 36), ...jewel([0, 214], 36), ...running, ...gold],
    frames,
  };
}

/** A point on the rounded square and its outward direction; `t` goes once around from 0 to 1. */
function onRim(t: number, half: number, radius: number): { at: Point; out: Point } {
  const straight = 2 * (half - radius);
  const corner = (Math.PI / 2) * radius;
  const along = (((t % 1) + 1) % 1) * 4 * (straight + corner);
  const side = Math.floor(along / (straight + corner));
  const rest = along - side * (straight + corner);
  const bend = Math.max(0, rest - straight) / radius;
  const x = -half + radius + Math.min(rest, straight) + Math.sin(bend) * radius;
  const y = -half + radius - Math.cos(bend) * radius;
  const turn = (side * Math.PI) / 2;
  const spin = ([u, v]: Point): Point => [
    u * Math.cos(turn) - v * Math.sin(turn),
    u * Math.sin(turn) + v * Math.cos(turn),
  ];
  return { at: spin([x, y]), out: spin([Math.sin(bend), -Math.cos(bend)]) };
}

/** Deterministic, even distribution between 0 and 1. */
const scatter = (i: number, salt: number) =>
  ((Math.sin(i * 127.1 + salt * 311.7) * 43758.5453) % 1) / 2 + 0.5;

function ice(): Shape[] {
  const count = 30;
  const crystals = Array.from({ length: count }, (_, i) => {
    const { at, out } = onRim((i + 0.3 * scatter(i, 1)) / count, itemRim.half, itemRim.radius);
    const big = i % 3 === 0;
    const long = big ? 36 + 8 * scatter(i, 2) : 18 + 14 * scatter(i, 2);
    const wide = big ? 36 : 27 + 6 * scatter(i, 3);
    const lean = (scatter(i, 4) - 0.5) * 0.7;
    const up: Point = [out[0] - out[1] * lean, out[1] + out[0] * lean];
    const reach = Math.min(long, 252 - Math.max(Math.abs(at[0]), Math.abs(at[1])));
    const place = (side: number, height: number): Point => [
      at[0] + up[0] * height - out[1] * side,
      at[1] + up[1] * height + out[0] * side,
    ];
    const tip = place(0, reach);
    const foot = place(0, -28);
    const lit = outline([tip, place(-wide, reach * 0.1), place(-wide * 0.75, -22), foot]);
    const shaded = outline([tip, place(wide, reach * 0.1), place(wide * 0.75, -22), foot]);
    const ends: [Point, Point] = [tip, foot];
    return {
      big,
      shapes: [
        group([
          lit,
          fill(
            [
              [0, '#ffffff'],
              [0.6, '#c9f6ff'],
              [1, '#7fd8fa'],
            ],
            ...ends,
          ),
          stroke(
            [
              [0, '#ffffff'],
              [1, '#ffffff'],
            ],
            3,
            70,
          ),
        ]),
        group([
          shaded,
          fill(
            [
              [0, '#bdf0ff'],
              [0.6, '#62c4f2'],
              [1, '#3b8fdc'],
            ],
            ...ends,
          ),
          stroke(
            [
              [0, '#d8f8ff'],
              [1, '#d8f8ff'],
            ],
            3,
            60,
          ),
        ]),
      ],
    };
  });
  return [
    ...crystals.filter((crystal) => crystal.big).flatMap((crystal) => crystal.shapes),
    ...crystals.filter((crystal) => !crystal.big).flatMap((crystal) => crystal.shapes),
    band(
      [
        [0, '#a9ecff'],
        [0.5, '#5ab8ee'],
        [1, '#3a7fd0'],
      ],
      50,
      itemRim,
    ),
  ];
}

function lava(): Shape[] {
  const count = 20;
  const rocks = Array.from({ length: count }, (_, i) => {
    const from = (i + 0.28 * scatter(i, 1)) / count;
    const to = (i + 1 + 0.28 * scatter((i + 1) % count, 1)) / count;
    const gap = 0.0045;
    const outer = 24 + 5 * scatter(i, 2);
    const inner = 19 + 5 * scatter(i, 3);
    const corner = (t: number, away: number): Point => {
      const { at, out } = onRim(t, itemRim.half, itemRim.radius);
      return [at[0] + out[0] * away, at[1] + out[1] * away];
    };
    const middle = (from + to) / 2;
    const tilt = (scatter(i, 5) - 0.5) * 0.012;
    const block = [
      corner(from + gap + tilt, outer - 4),
      corner(middle, outer),
      corner(to - gap + tilt, outer - 4),
      corner(to - gap - tilt, -inner + 3),
      corner(middle, -inner),
      corner(from + gap - tilt, -inner + 3),
    ];
    const [top, bottom] = [corner(middle, 26), corner(middle, -26)];
    const crest = [
      corner(from + gap * 2.4 + tilt, outer - 8),
      corner(middle, outer - 4),
      corner(to - gap * 2.4 + tilt, outer - 8),
      corner(middle, outer - 17),
    ];
    return [
      group([
        outline(crest),
        fill(
          [
            [0, '#a88bb0'],
            [1, '#76608e'],
          ],
          top,
          bottom,
        ),
        stroke(
          [
            [0, '#8d749c'],
            [1, '#8d749c'],
          ],
          2,
          60,
        ),
      ]),
      group([
        outline(block),
        fill(
          [
            [0, '#6a5580'],
            [0.6, '#45345f'],
            [1, '#2c2145'],
          ],
          top,
          bottom,
        ),
        stroke(
          [
            [0, '#45345f'],
            [1, '#3a2a52'],
          ],
          7,
        ),
      ]),
    ];
  });
  return [
    ...rocks.flat(),
    band(
      [
        [0, '#fff0a0'],
        [0.5, '#ffb02e'],
        [1, '#ff7a1e'],
      ],
      34,
      itemRim,
    ),
    band(
      [
        [0, '#ff8a24'],
        [1, '#f0431e'],
      ],
      56,
      itemRim,
    ),
  ];
}

const blue = metal(
  '#14407e',
  [
    [0, '#a9e2ff'],
    [0.35, '#4aa5ec'],
    [0.7, '#2a6fc4'],
    [1, '#62b6f2'],
  ],
  '#eefbff',
);
const shine = premium();
const frames: [string, Shape[], number][] = [
  ['frame-default', blue, 1],
  ['frame-premium', shine.shapes, shine.frames],
  ['frame-ice', ice(), 1],
  ['frame-lava', lava(), 1],
];
for (const [name, shapes, length] of frames) {
  const bytes = dotLottie(name, shapes, length);
  writeFileSync(new URL(`${name}.lottie`, folder), bytes);
  console.log(`${name}.lottie  ${(bytes.length / 1024).toFixed(1)} kB`);
}
