import { strToU8, zipSync } from 'fflate';

/** The part of the Lottie format that the avatar frames need. Earlier shapes are drawn over later ones. */
export type Point = readonly [number, number];
export type Shape = { ty: string } & Record<string, unknown>;
/** Colour stops: position from 0 to 1, then "#rrggbb". */
export type Stops = readonly (readonly [number, string])[];

export const canvas = 512;
export const frameRate = 30;

const still = (value: unknown) => ({ a: 0, k: value });

function channels(colour: string): number[] {
  return [1, 3, 5].map((at) => Number((Number.parseInt(colour.slice(at, at + 2), 16) / 255).toFixed(3)));
}

/** Linear keyframes: [frame, value]. */
export function moving(keys: readonly (readonly [number, number[]])[]) {
  const steps = keys.map(([t, s]) => ({ t, s, i: { x: [1], y: [1] }, o: { x: [0], y: [0] } }));
  return { a: 1, k: steps };
}

export function roundedSquare(half: number, radius: number): Shape {
  return { ty: 'rc', d: 1, p: still([0, 0]), s: still([half * 2, half * 2]), r: still(radius) };
}

export function outline(points: readonly Point[]): Shape {
  const flat = points.map(() => [0, 0]);
  const v = points.map(([x, y]) => [Number(x.toFixed(1)), Number(y.toFixed(1))]);
  return { ty: 'sh', ks: still({ c: true, v, i: flat, o: flat }) };
}

const ramp = (stops: Stops) => ({
  p: stops.length,
  k: still(stops.flatMap(([at, colour]) => [at, ...channels(colour)])),
});

export function fill(stops: Stops, from: Point, to: Point): Shape {
  return { ty: 'gf', t: 1, o: still(100), r: 1, s: still(from), e: still(to), g: ramp(stops) };
}

export function stroke(
  stops: Stops,
  width: number,
  opacity = 100,
  from: Point = [-200, -256],
  to: Point = [200, 256],
): Shape {
  return {
    ty: 'gs',
    t: 1,
    o: still(opacity),
    w: still(width),
    lc: 2,
    lj: 2,
    s: still(from),
    e: still(to),
    g: ramp(stops),
  };
}

/** Trim path for the paths before it; start and length in per cent, offset in degrees. */
export function part(start: number, end: number, offset: object = still(0)): Shape {
  return { ty: 'tm', s: still(start), e: still(end), o: offset, m: 1 };
}

export function group(items: Shape[], placed: { at?: Point; scale?: object; turn?: number } = {}): Shape {
  const place = {
    ty: 'tr',
    p: still(placed.at ?? [0, 0]),
    a: still([0, 0]),
    s: placed.scale ?? still([100, 100]),
    r: still(placed.turn ?? 0),
    o: still(100),
  };
  return { ty: 'gr', it: [...items, place] };
}

export function dotLottie(name: string, groups: Shape[], frames: number): Uint8Array {
  const centre = canvas / 2;
  const ks = {
    o: still(100),
    r: still(0),
    p: still([centre, centre, 0]),
    a: still([0, 0, 0]),
    s: still([100, 100, 100]),
  };
  const layer = {
    ddd: 0,
    ind: 1,
    ty: 4,
    nm: name,
    sr: 1,
    ks,
    ao: 0,
    shapes: groups,
    ip: 0,
    op: frames,
    st: 0,
    bm: 0,
  };
  const animation = {
    v: '5.7.0',
    nm: name,
    fr: frameRate,
    ip: 0,
    op: frames,
    w: canvas,
    h: canvas,
    ddd: 0,
    assets: [],
    layers: [layer],
  };
  const manifest = {
    version: '1.0',
    animations: [{ id: name, speed: 1, loop: frames > 1, autoplay: frames > 1 }],
  };
  // A fixed date makes the archive identical in every run.
  const mtime = new Date(2020, 0, 1);
  return zipSync(
    {
      'manifest.json': [strToU8(JSON.stringify(manifest)), { mtime }],
      [`animations/${name}.json`]: [strToU8(JSON.stringify(animation)), { mtime }],
    },
    { level: 9 },
  );
}
