/** Wood, dice and cards. */
import { filter, sweep } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { seeded } from '../synth/random.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { type Mode, strike } from '../synth/strike.ts';
import { layers, level, mixInto, noise, pluck, points, shape, silence, type Wave } from '../synth/wave.ts';

/**
 * A struck wooden board: wood damps fast (60 dB in 30 to 120 ms) and its modes are dense and inharmonic, so it has a
 * perceived size but no pitch.
 */
export function board(hz: number, seed: string, o: { hard?: number; ring?: number } = {}): Wave {
  const { hard = 0.5, ring = 1 } = o,
    r = seeded(seed);
  const modes: Mode[] = [1, 1.42, 1.93, 2.71, 3.46, 4.58, 6.1, 8.3].map((ratio, k) => [
    hz * ratio * r.range(0.96, 1.04),
    (0.085 * ring) / (1 + k * 0.3),
    (0.8 + 0.36 * hard) ** k * r.range(0.8, 1.1),
  ]);
  return strike(modes, {
    contactMs: 0.8 - 0.65 * hard,
    noise: 0.3 + 0.4 * hard,
    noiseHz: 1400 + 2200 * hard,
    seed,
  });
}

/** A small hard piece touches another: two or three high, very short modes. */
const tick = (hz: number, seed: string) =>
  strike(
    [
      [hz, 0.016, 1],
      [hz * 1.53, 0.012, 0.8],
      [hz * 2.27, 0.008, 0.6],
    ],
    { contactMs: 0.12, noise: 0.4, noiseHz: hz * 1.4, seed },
  );

export function click(): Wave {
  const b = strike(
    [
      [570, 0.024, 0.6],
      [845, 0.022, 0.9],
      [1130, 0.02, 0.8],
      [1610, 0.018, 0.9],
      [2290, 0.014, 0.8],
      [3350, 0.01, 0.6],
    ],
    { contactMs: 0.25, noise: 0.35, noiseHz: 2300, seed: 'click' },
  );
  return finish(inRoom(b, rooms.table, 0.12), { seconds: 0.08, peakDb: -6 });
}

/** The felt foot lands first, then the piece's weight makes the board resonate. */
export function move(): Wave {
  const felt = shape(filter(noise(0.02, 'felt'), 'lp', 1500), pluck(0.02, 0.003));
  const b = layers(
    [felt, 0, 0.15],
    [board(330, 'move', { hard: 0.75 }), 0.003, 1],
    [tick(2350, 'move'), 0.003, 0.7],
    [board(300, 'move2', { hard: 0.4 }), 0.029, 0.2],
  );
  return finish(inRoom(b, rooms.table, 0.3), { seconds: 0.2, press: 1.3 });
}

export function capture(): Wave {
  const hit = layers([tick(1850, 'hit'), 0, 1.3], [board(520, 'hit', { hard: 0.8, ring: 0.7 }), 0, 0.7]);
  const down = layers([board(270, 'down', { hard: 0.7, ring: 1.1 }), 0, 1], [tick(2100, 'down'), 0, 0.5]);
  return finish(
    inRoom(layers([hit, 0, 1], [tick(2600, 'slip'), 0.055, 0.18], [down, 0.105, 1]), rooms.table, 0.3),
    { seconds: 0.38, press: 1.5 },
  );
}

/** A corner or an edge of the die clicks on the wood. */
function dieEdge(seed: string): Wave {
  const r = seeded(seed);
  return strike(
    [
      [r.range(2900, 3900), 0.02, 1],
      [r.range(4800, 6200), 0.014, 0.7],
      [r.range(7500, 9000), 0.008, 0.4],
    ],
    { contactMs: 0.09, noise: 0.3, noiseHz: 5200, seed },
  );
}

/** A whole face slaps down, which the board answers; each face has its own tone. */
const dieFace = (seed: string, hz: number) =>
  layers(
    [level(board(hz, seed, { hard: 0.75, ring: 1.1 }))],
    [level(dieEdge(seed)), 0, 0.7],
    [level(dieEdge(`${seed}b`)), 0.004, 0.4],
  );

/**
 * The die tumbles: with every quarter turn it trips over an edge and slaps on the next face, slower and slower as on the
 * screen. Bounces that get closer and weaker would be those of a ball.
 */
export function dice(): Wave {
  const out = silence(0.9),
    r = seeded('tumble');
  const slaps = [0, 0.07, 0.152, 0.258, 0.385, 0.545],
    tones = [390, 520, 340, 610, 430, 360];
  for (const [k, at] of slaps.entries()) {
    const strength = 1 - 0.09 * k,
      next = slaps[k + 1] ?? at + 0.07;
    mixInto(out, dieFace(`face${k}`, tones[k]!), at, strength);
    // Corners skid along the wood until the next edge holds.
    for (const part of [0.3, 0.55, 0.75])
      mixInto(
        out,
        level(dieEdge(`edge${k}${part}`)),
        at + (next - at) * part * r.range(0.85, 1.15),
        strength * r.range(0.25, 0.6),
      );
  }
  return finish(inRoom(out, rooms.table, 0.3), { seconds: 0.72 });
}

/** Card on card: noise that follows the speed of the hand, and a snap at the end. */
export function card(seed: string, seconds = 0.15): Wave {
  const r = seeded(seed),
    top = r.range(0.18, 0.28);
  const speed = points(
    [0, 0.25],
    [seconds * 0.06, 0.7],
    [seconds * top, 1],
    [seconds * 0.65, 0.4],
    [seconds, 0],
  );
  let hiss = filter(
    sweep(noise(seconds, seed), 'bp', (t) => 1500 + 2300 * speed(t), 0.85),
    'high',
    7000,
    0.7,
    -7,
  );
  // Paper fibres separate in tiny steps; without them it sounds like wind.
  const grain = seeded(`${seed}g`);
  let g = 1;
  hiss = shape(hiss, () => (g += ((grain() < 0.018 ? grain.range(1, 3.4) : 0.55) - g) * 0.06));
  hiss = shape(hiss, (t) => speed(t) ** 1.3);
  const snap = strike(
    [
      [r.range(1100, 1400), 0.016, 1],
      [2700, 0.01, 0.8],
      [4300, 0.007, 0.6],
    ],
    { contactMs: 0.15, noise: 0.9, noiseHz: 3200, seed },
  );
  return layers([hiss, 0, 1.6], [snap, seconds * 0.66, 0.8]);
}

export function fourCards(): Wave {
  const r = seeded('deal');
  return finish(
    inRoom(
      layers(
        ...[0, 1, 2, 3].map((k): [Wave, number, number] => [
          card(`deal${k}`, r.range(0.13, 0.17)),
          k * 0.172 + r.range(0, 0.012),
          r.range(0.8, 1),
        ]),
      ),
      rooms.table,
      0.2,
    ),
    { seconds: 0.8 },
  );
}

export const cardSlide = () => finish(inRoom(card('one'), rooms.table, 0.2), { seconds: 0.2 });
