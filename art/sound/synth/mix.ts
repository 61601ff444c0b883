/** Mixes the tracks of a score to one loop: filters, panning, reverb, loudness. */
import { type FilterKind, filter } from './filter.ts';
import { swellBetweenKicks } from './flashes.ts';
import { limitLoop, lufs } from './loudness.ts';
import { convolve, type Room, roomResponse, rooms } from './room.ts';
import { fromDb, gain, mixInto, peak, sampleRate, saturate, type Wave } from './wave.ts';

type Eq = [kind: FilterKind, hz: number, q: number, gainDb?: number];

export type TrackOptions = {
  /**
   * Loudness of the track in the mix in dB, relative to the loudest. Samples of a soundfont differ by 20 dB, so each
   * track is first normalised by measurement.
   */
  level?: number;
  /** -1 left, 1 right. */
  pan?: number;
  /** Level of the shared reverb in dB relative to the dry sound. */
  room?: number;
  eq?: Eq[];
  /** Saturation, 1 to 6: adds overtones to a bass, so that its notes are audible on a phone. */
  drive?: number;
  /** Delay of the echo in seconds, and its level. */
  echo?: { seconds: number; level: number };
  /** Random delay in ms and random strength in per cent, for a human feel. */
  human?: number;
  /** Depth 0..1 by which every kick of the score ducks this track. */
  duck?: number;
};

export type Stem = { name: string; options: TrackOptions; render: () => [Wave, Wave] };

export type Master = {
  room?: Room;
  lufs?: number;
  peakDb?: number;
  /** Fade at the end of the loop, in seconds. */
  breath?: number;
  /** Only the kicks may strike; everything between them swells. */
  swells?: boolean;
};

/** Seconds that the last notes may ring past the end; this tail is added to the start. */
export const tail = 5;

/** Mixes the tracks, adds the tail to the start, and masters. The result is an exact loop. */
export function mixLoop(
  stems: readonly Stem[],
  kicks: readonly number[],
  seconds: number,
  master: Master,
): [Wave, Wave] {
  const length = Math.round(seconds * sampleRate),
    full = length + tail * sampleRate;
  const dry: [Wave, Wave] = [new Float32Array(full), new Float32Array(full)];
  const send: [Wave, Wave] = [new Float32Array(full), new Float32Array(full)];
  for (const stem of stems) {
    const o = stem.options;
    let [l, r] = stem.render();
    const same = l === r;
    for (const [kind, hz, q, gainDb] of o.eq ?? []) {
      l = filter(l, kind, hz, q, gainDb);
      r = same ? l : filter(r, kind, hz, q, gainDb);
    }
    if (o.duck) {
      const g = ducking(kicks, full, o.duck);
      l = l.map((v, i) => v * g[i]!);
      r = same ? l : r.map((v, i) => v * g[i]!);
    }
    if (o.drive) {
      const drive = o.drive,
        top = Math.max(peak(l), peak(r));
      l = saturate(gain(l, 1 / top), drive);
      r = same ? l : saturate(gain(r, 1 / top), drive);
    }
    // Measured above 200 Hz, as phones play little below; limited, so that a track without high frequencies is not
    // amplified too much.
    const heard = Math.max(lufs([filter(l, 'hp', 200), filter(r, 'hp', 200)]), lufs([l, r]) - 5);
    const level = fromDb((o.level ?? 0) - 24 - heard),
      pan = ((o.pan ?? 0) + 1) * (Math.PI / 4);
    const gl = Math.cos(pan) * Math.SQRT2 * level,
      gr = Math.sin(pan) * Math.SQRT2 * level;
    mixInto(dry[0], l, 0, gl);
    mixInto(dry[1], r, 0, gr);
    if (process.env.REPORT) {
      const sides = [l.map((v) => v * gl), r.map((v) => v * gr)];
      const phone = sides.map((c) => filter(filter(c, 'hp', 300), 'hp', 300));
      console.log(
        `  ${stem.name.padEnd(10)} ${lufs(sides).toFixed(1)} LUFS, on a phone ${lufs(phone).toFixed(1)}`,
      );
    }
    if (o.echo)
      for (let k = 1; k < 4; k++) {
        const g = o.echo.level ** k;
        mixInto(dry[0], l, k * o.echo.seconds, (k % 2 ? gr : gl) * g);
        mixInto(dry[1], r, k * o.echo.seconds, (k % 2 ? gl : gr) * g);
      }
    if (o.room !== undefined) {
      mixInto(send[0], l, 0, gl * fromDb(o.room));
      mixInto(send[1], r, 0, gr * fromDb(o.room));
    }
  }
  const room = master.room ?? rooms.hall;
  const mix = dry.map((d, c) => {
    mixInto(d, convolve(send[c]!, roomResponse(room, `side${c}`)), 0);
    const loop = d.slice(0, length);
    for (let i = length; i < d.length; i++) loop[i - length]! += d[i]!;
    return filterLoop(loop, [['hp', 32, 0.7]]);
  });
  const finished = mastered(mix, master);
  const [left, right] = master.swells ? swellBetweenKicks(finished, kicks) : finished;
  return [left!, right!];
}

function ducking(kicks: readonly number[], length: number, depth: number): Wave {
  const g = new Float32Array(length).fill(1);
  for (const at of kicks) {
    const start = Math.round(at * sampleRate),
      span = Math.round(0.36 * sampleRate);
    for (let i = 0; i < span && start + i < length; i++) {
      const u = Math.max(0, i / span - 0.25) / 0.75;
      g[start + i] = Math.min(g[start + i]!, 1 - depth * (1 - u * u * (3 - 2 * u)));
    }
  }
  return g;
}

function mastered(mix: Wave[], master: Master): Wave[] {
  const { breath = 0 } = master,
    length = mix[0]!.length,
    fade = Math.round(breath * sampleRate);
  // Notes that ring on from the end must not click in after the fade.
  const rise = fade && Math.round(0.002 * sampleRate);
  for (const c of mix) {
    for (let i = 0; i < fade; i++) c[length - 1 - i]! *= Math.sin((Math.PI / 2) * (i / fade)) ** 2;
    for (let i = 0; i < rise; i++) c[i]! *= i / rise;
  }
  let out = mix;
  // The limiter lowers the loudness a little, so the gain is found by iteration.
  let g = fromDb((master.lufs ?? -18) - lufs(mix));
  for (let round = 0; round < 3; round++) {
    out = limitLoop(
      mix.map((c) => c.map((v) => v * g)),
      master.peakDb ?? -2,
    );
    g *= fromDb((master.lufs ?? -18) - lufs(out));
  }
  return out;
}

/** Filters a loop as a ring: the filter first runs through the loop's end to settle. */
export function filterLoop(loop: Wave, eq: Eq[]): Wave {
  const lead = Math.min(loop.length, sampleRate);
  let b = new Float32Array(loop.length + lead);
  b.set(loop.subarray(loop.length - lead));
  b.set(loop, lead);
  for (const [kind, hz, q, gainDb] of eq) b = filter(b, kind, hz, q, gainDb) as typeof b;
  return b.slice(lead);
}
