/*
 * Builds the still surroundings of the court, from palms and parasols to distant islands, as one
 * geometry with vertex colours. Small builders return painted shapes around the origin;
 * createScenery moves them to their places with put and collects them in one array for merge. A
 * single random generator is passed along in call order, so one more draw in a builder changes
 * what is drawn for the parts built after it.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  Euler,
  Matrix4,
  PlaneGeometry,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three';
import { createRandom } from '#rules/random.ts';
import { merge, paint } from './paint.ts';

type Numbers = [x: number, y: number, z: number];

/**
 * The matrix scales first, then turns (in radians), then moves, so the scale follows the shape's
 * own axes and the position is not affected by either.
 */
const place = (at: Numbers, turn: Numbers = [0, 0, 0], scale: Numbers = [1, 1, 1]) =>
  new Matrix4().compose(
    new Vector3(...at),
    new Quaternion().setFromEuler(new Euler(...turn)),
    new Vector3(...scale),
  );

/** Moves shapes that were painted around the origin. */
const put = (shapes: BufferGeometry[], at: Matrix4) => shapes.map((shape) => shape.applyMatrix4(at));

/**
 * Shapes a flat strip into a leaf that starts at the origin and runs along +z, so turning it
 * around y at the top of a palm fans the leaves out.
 */
function frond(length: number, droop: number) {
  const leaf = new PlaneGeometry(0.9, length, 2, 6).rotateX(-Math.PI / 2).translate(0, 0, length / 2);
  const position = leaf.getAttribute('position');
  for (let vertex = 0; vertex < position.count; vertex += 1) {
    const part = position.getZ(vertex) / length;
    // The leaf is about half as wide at its stem, widest near part 0.43 and pointed at the tip.
    // Rounding can lift part slightly above 1, where the sine would be negative and its fractional
    // power NaN; the minimum prevents that.
    const width = Math.sin(Math.PI * Math.min(1, 0.12 + part * 0.88)) ** 0.7;
    const x = position.getX(vertex) * width;
    // The leaf rises first and then hangs: with a droop of 1.8 it is about 0.18 up at part 0.3 and
    // 1.36 down at the tip.
    const rise = 0.55 * Math.sin(part * 2.2) - droop * part ** 2;
    position.setXYZ(vertex, x, rise - Math.abs(x) * 0.6, position.getZ(vertex) * (1 - 0.18 * part ** 2));
  }
  // The vertices have moved, so the normals must be new. It happens before paint splits the shared
  // vertices, after which each triangle would get its own flat normal.
  leaf.computeVertexNormals();
  return leaf;
}

function palm(height: number, lean: number, random: () => number): BufferGeometry[] {
  const pieces = 7;
  const bend = (part: number) => lean * part ** 2;
  const trunk = Array.from({ length: pieces }, (_, piece) => {
    const part = (piece + 0.5) / pieces;
    const thick = 0.24 - 0.1 * part;
    // Slope of the bend at the middle of the piece, measured over 0.14 of the height. With lean 1,
    // height 5.2 and part 0.5 it is atan(0.14 / 0.728), about 0.19. The sign flips below because a
    // positive turn around z leans towards -x.
    const tilt = Math.atan2(bend(part + 0.07) - bend(part - 0.07), height * 0.14);
    return paint(
      new CylinderGeometry(thick * 1.12, thick * 0.85, (height / pieces) * 1.08, 8),
      piece % 2 ? '#b98652' : '#a87344',
      place([bend(part), part * height, 0], [0, 0, -tilt]),
    );
  });
  const top: Numbers = [bend(1), height, 0];
  const leaves = Array.from({ length: 9 }, (_, index) => {
    const angle = ((index + 0.4 * random()) / 9) * 2 * Math.PI;
    const shape = frond(2.5 + 0.5 * random(), 1.5 + 0.6 * random());
    return paint(shape, index % 2 ? '#3fae5a' : '#58c565', place(top, [0, angle, 0]), false);
  });
  const nuts = [0, 2, 4].map((angle) =>
    paint(
      new SphereGeometry(0.17, 8, 6),
      '#7a4b2a',
      place([top[0] + 0.2 * Math.cos(angle), height - 0.12, 0.2 * Math.sin(angle)]),
      false,
    ),
  );
  return [...trunk, ...leaves, ...nuts];
}

function parasol(colors: readonly [string, string]): BufferGeometry[] {
  const panels = Array.from({ length: 8 }, (_, panel) => {
    const start = (panel / 8) * 2 * Math.PI;
    const shape = new SphereGeometry(1.55, 4, 5, start, Math.PI / 4, 0, Math.PI * 0.36);
    return paint(shape, colors[panel % 2 === 0 ? 0 : 1], place([0, 1.35, 0], [0, 0, 0], [1, 0.75, 1]), false);
  });
  return [
    ...panels,
    paint(new CylinderGeometry(0.05, 0.05, 2.5, 8), '#fdf6e8', place([0, 1.25, 0])),
    paint(new SphereGeometry(0.09, 8, 6), colors[0], place([0, 2.55, 0]), false),
  ];
}

const lounger = (color: string): BufferGeometry[] => [
  paint(new BoxGeometry(0.75, 0.14, 1.5), color, place([0, 0.36, 0])),
  paint(new BoxGeometry(0.75, 0.14, 0.85), color, place([0, 0.6, -1.03], [0.75, 0, 0])),
  paint(new BoxGeometry(0.6, 0.12, 0.3), '#fffdf5', place([0, 0.82, -1.2], [0.75, 0, 0]), false),
  ...[-0.3, 0.3].map((x) => paint(new BoxGeometry(0.09, 0.34, 1.7), '#c99a63', place([x, 0.17, -0.2]))),
];

/**
 * The stripe is narrower than the board but thicker, 0.085 against 0.07, so it shows on both
 * faces. The lower tip reaches y -0.4, below the ground.
 */
const surfboard = (color: string, stripe: string): BufferGeometry[] => [
  paint(new SphereGeometry(1, 14, 10), color, place([0, 0.95, 0], [0, 0, 0], [0.34, 1.35, 0.07])),
  paint(new SphereGeometry(1, 10, 10), stripe, place([0, 0.95, 0], [0, 0, 0], [0.09, 1.3, 0.085])),
];

/** Domes and towers of sand with a flag. */
const sandCastle = (): BufferGeometry[] => [
  paint(new CylinderGeometry(0.55, 0.7, 0.4, 14), '#e2b877', place([0, 0.2, 0])),
  paint(new SphereGeometry(0.36, 14, 8), '#f0cb8c', place([0, 0.48, 0], [0, 0, 0], [1, 1.25, 1])),
  ...[0, 1, 2, 3].flatMap((corner) => {
    const angle = (corner * Math.PI) / 2 + 0.6;
    const [x, z] = [Math.cos(angle) * 0.62, Math.sin(angle) * 0.62];
    return [
      paint(new CylinderGeometry(0.13, 0.16, 0.6, 10), '#e2b877', place([x, 0.3, z])),
      paint(new ConeGeometry(0.17, 0.26, 10), '#f0cb8c', place([x, 0.72, z])),
    ];
  }),
  paint(new BoxGeometry(0.02, 0.4, 0.02), '#fdf6e8', place([0, 1.1, 0]), false),
  paint(new BoxGeometry(0.26, 0.16, 0.02), '#f45555', place([0.14, 1.22, 0]), false),
];

/**
 * A cone with three sides, pressed almost flat along z, makes the triangular sail.
 */
const sailboat = (color: string): BufferGeometry[] => [
  paint(new SphereGeometry(1, 12, 8), '#fffdf5', place([0, 0.1, 0], [0, 0, 0], [2, 0.55, 0.7]), false),
  paint(new ConeGeometry(1.25, 3.9, 3), color, place([0.35, 2.6, 0], [0, 0, 0], [1, 1, 0.08]), false),
  paint(new CylinderGeometry(0.06, 0.06, 4.6, 6), '#a87344', place([0, 2.3, 0]), false),
];

const island = (random: () => number): BufferGeometry[] =>
  [0, 1, 2].map((hill) =>
    paint(
      new SphereGeometry(1, 14, 8),
      ['#7fc98a', '#69b87e', '#8fd398'][hill] ?? '#7fc98a',
      place([hill * 5 - 5, -0.3, random() * 3], [0, 0, 0], [5 + 2 * random(), 2.4 + 2.2 * random(), 3.5]),
      false,
    ),
  );

const parasolColors = [
  ['#f45555', '#fffaf0'],
  ['#19a5a8', '#fffaf0'],
  ['#ffb02e', '#fffaf0'],
  ['#7c6be0', '#fffaf0'],
] as const;

/** Everything around the court that does not move, as one mesh. The ends of the beach look alike to both teams. */
export function createScenery(): BufferGeometry {
  const random = createRandom(5);
  const shapes: BufferGeometry[] = [];
  const add = (part: BufferGeometry[], x: number, z: number, turn = 0, y = 0) =>
    shapes.push(...put(part, place([x, y, z], [0, turn, 0])));

  // Multiplying both x and z by end gives a half turn around the centre, not a mirror image: the
  // palm at (19, -7.5) has its partner at (-19, 7.5).
  for (const end of [-1, 1]) {
    for (const [x, z, height] of [
      [19, -7.5, 5.2],
      [21.5, -2.6, 6.2],
      [23.5, 4, 5.6],
      [18.5, 8.2, 4.9],
      [25, -8, 6.4],
    ] as const) {
      // Arguments are evaluated from left to right: the lean is drawn first, then the numbers for
      // the leaves, then the turn.
      add(palm(height, 0.6 + random(), random), end * x, end * z, random() * 6);
    }
    add(surfboard('#ff7d6b', '#fffaf0'), end * 17, end * -4.4, end * 1.3);
    add(surfboard('#37c3c6', '#ffe08a'), end * 17.3, end * -3.4, end * 1.7);
    add(sandCastle(), end * 13.6, end * 7.6);
    add(island(random), end * 62, end * -14, Math.PI / 2);
    add(island(random), end * 55, end * 26, Math.PI / 2);
    add(sailboat('#ffe08a'), end * 40, end * -12, 1.2);
    add(sailboat('#ff9a86'), end * 47, end * 9, 2);
  }
  for (const side of [-1, 1]) {
    for (const [index, x] of [-11.5, -4.2, 4.2, 11.5].entries()) {
      // The shift by 2 gives parasols opposite each other different colours: index 1 takes colour
      // 1 on one side and 3 on the other.
      const colors = parasolColors[(index + (side > 0 ? 2 : 0)) % 4] ?? parasolColors[0];
      add(parasol(colors), x, side * 8.6, random());
      // The raised end of a lounger is at its -z; the half turn on the negative side keeps that
      // end nearer the court on both sides.
      add(lounger(colors[0]), x + 0.9, side * 8.3, side > 0 ? 0 : Math.PI);
      add(lounger(colors[0]), x - 0.9, side * 8.3, side > 0 ? 0 : Math.PI);
    }
    add(sailboat('#fffaf0'), side * 6, side * 38, 0.4);
    add(island(random), side * -10, side * 64);
  }
  return merge(shapes);
}
