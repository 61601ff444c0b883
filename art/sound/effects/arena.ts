/** Falls, stone and metal for the games with walking characters. */
import { filter, sweep } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { seeded } from '../synth/random.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { strike } from '../synth/strike.ts';
import {
  gain,
  layers,
  level,
  mixInto,
  noise,
  peak,
  pluck,
  points,
  shape,
  silence,
  tone,
  type Wave,
} from '../synth/wave.ts';
import { metal } from './action.ts';
import { board } from './table.ts';

const slab = (hz: number, seed: string) =>
  level(
    strike(
      [
        [hz, 0.09, 1],
        [hz * 1.71, 0.07, 0.9],
        [hz * 2.63, 0.05, 0.8],
        [hz * 4.2, 0.03, 0.6],
        [hz * 6.9, 0.02, 0.4],
      ],
      { contactMs: 0.5, noise: 0.6, noiseHz: 1900, seed },
    ),
  );

/** The tile shakes in its frame, faster and harder, before it drops. */
export function tileRattle(): Wave {
  const out = silence(1.3),
    r = seeded('rattle');
  for (let at = 0, gap = 0.085; at < 1.08; at += gap * r.range(0.8, 1.2), gap = Math.max(0.034, gap * 0.955))
    mixInto(out, slab(r.range(430, 620), `t${at}`), at, (0.5 + 0.45 * at) * r.range(0.7, 1));
  return finish(inRoom(out, rooms.room, 0.15), { seconds: 1.2, fade: 0.12, press: 4, loud: 5 });
}

/** Stone scrapes loose, air rushes by, and it breaks far below. */
export function tileFall(): Wave {
  const rush = points([0, 0.2], [0.3, 1], [0.75, 0.25], [0.9, 0]);
  const air = shape(
    sweep(noise(0.9, 'fall'), 'bp', (t) => 1700 - 1400 * t, 1),
    rush,
  );
  const far = filter(
    layers([slab(170, 'far'), 0, 1], [slab(260, 'far2'), 0.05, 0.5], [slab(330, 'far3'), 0.12, 0.3]),
    'lp',
    1800,
  );
  return finish(
    inRoom(
      layers(
        [slab(290, 'free'), 0, 1],
        [slab(410, 'free2'), 0.045, 0.45],
        [level(air), 0.05, 0.5],
        [level(far), 0.82, 0.4],
      ),
      rooms.hall,
      0.22,
    ),
    { seconds: 1.25, fade: 0.35, press: 1.3 },
  );
}

/** A blow: cloth and skin crack, above the deep part that a phone cannot play. */
const smack = (hz: number, seed: string) =>
  level(
    layers(
      [level(shape(filter(noise(0.12, seed), 'bp', hz, 0.7), pluck(0.12, 0.0006)))],
      [level(board(0.45 * hz, seed, { hard: 0.6, ring: 2 })), 0, 0.9],
    ),
  );

const thud = (hz: number, seed: string) =>
  level(
    layers(
      [
        level(
          shape(
            tone(0.25, (t) => hz + hz * Math.exp(-t / 0.02)),
            pluck(0.22, 0.002),
          ),
        ),
        0,
        0.5,
      ],
      [
        level(
          strike(
            [
              [hz * 3.3, 0.08, 1],
              [hz * 5.2, 0.06, 0.8],
              [hz * 7.9, 0.04, 0.6],
              [hz * 10, 0.02, 0.4],
            ],
            { contactMs: 0.9, noise: 0.6, noiseHz: 1200, seed },
          ),
        ),
        0,
        1,
      ],
      [level(shape(filter(noise(0.08, seed), 'lp', 2600), pluck(0.07, 0.002))), 0, 0.3],
    ),
  );

export const bodyHit = () =>
  finish(inRoom(layers([thud(95, 'hit'), 0, 0.7], [smack(1500, 'slap'), 0, 1]), rooms.room, 0.16), {
    seconds: 0.4,
    press: 4.5,
    loud: 4,
  });

/** Knees, then the body, then an arm hit the ground. */
export const bodyFall = () =>
  finish(
    inRoom(
      layers(
        [thud(110, 'knees'), 0, 0.4],
        [smack(1100, 'knees'), 0, 0.45],
        [thud(78, 'body'), 0.24, 0.7],
        [smack(1250, 'floor'), 0.245, 1],
        [thud(130, 'arm'), 0.47, 0.2],
        [smack(1400, 'arm'), 0.47, 0.35],
      ),
      rooms.room,
      0.22,
    ),
    { seconds: 1, fade: 0.3, press: 3.5, loud: 2 },
  );

export const gunLifted = () =>
  finish(
    inRoom(
      layers(
        [
          shape(filter(noise(0.08, 'scrape'), 'bp', 3100, 1.3), points([0, 0.2], [0.05, 1], [0.08, 0])),
          0,
          0.5,
        ],
        [metal(1450, 0.08, 'lift'), 0.07, 0.8],
        [metal(2300, 0.05, 'lift2'), 0.13, 0.4],
      ),
      rooms.room,
      0.16,
    ),
    { seconds: 0.3, press: 1.5 },
  );

export const gunLaid = () =>
  finish(
    inRoom(
      layers(
        [level(board(290, 'table', { hard: 0.8, ring: 1.2 })), 0, 1],
        [metal(1150, 0.07, 'laid'), 0, 0.6],
        [level(board(340, 'table2', { hard: 0.7 })), 0.07, 0.4],
        [metal(1600, 0.05, 'laid2'), 0.07, 0.3],
      ),
      rooms.room,
      0.18,
    ),
    { seconds: 0.32, press: 1.6 },
  );

/** Sand has no impact sound, only grains that shear and settle. */
export function sandStep(seed: string): Wave {
  const r = seeded(seed),
    push = r.range(0.025, 0.04),
    grit = r.range(1350, 1850);
  const give = points([0, 0], [0.01, 0.7], [push, 1], [0.09, 0.35], [0.18, 0]);
  const sand = shape(
    filter(
      sweep(noise(0.18, seed), 'bp', (t) => grit + 1400 * give(t), 0.7),
      'lp',
      6000,
    ),
    give,
  );
  const weight = shape(
    tone(0.09, () => 130),
    pluck(0.08, 0.006),
  );
  const grains = silence(0.18);
  for (let k = 0; k < 40; k++)
    mixInto(
      grains,
      strike([[r.range(2500, 7000), 0.004, 1]], { contactMs: 0.06, seconds: 0.006 }),
      0.16 * r(),
      r.range(0.1, 0.6),
    );
  return finish(layers([level(sand), 0, 1], [weight, 0, 0.35], [level(grains), 0.01, 0.2]), {
    seconds: 0.18,
    fade: 0.06,
  });
}

export const sandJump = () =>
  finish(
    layers(
      [sandStep('jump'), 0, 1],
      [
        shape(
          sweep(noise(0.22, 'up'), 'bp', (t) => 600 + 5000 * t, 1.5),
          points([0, 0], [0.06, 1], [0.22, 0]),
        ),
        0.05,
        0.5,
      ],
    ),
    { seconds: 0.3 },
  );

/** The client plays the next two far louder than the others, so they are stored quieter. */
const quiet = (wave: Wave, top: number) => gain(wave, top / peak(wave));

const skin = (hz: number, seed: string) =>
  level(
    strike(
      [
        [hz, 0.11, 1],
        [hz * 1.59, 0.08, 0.8],
        [hz * 2.3, 0.06, 0.7],
        [hz * 3.6, 0.04, 0.5],
      ],
      { contactMs: 0.9, noise: 0.7, noiseHz: 1700, seed },
    ),
  );

/** The palms slap the leather: the only part of the touch that a phone plays. */
export function ballOnHands(): Wave {
  const palms = shape(filter(noise(0.07, 'palms'), 'bp', 1500, 0.6), pluck(0.06, 0.0006));
  const leather = layers([skin(270, 'hands'), 0, 0.6], [skin(610, 'leather'), 0, 1]);
  return quiet(
    finish(inRoom(layers([level(leather)], [level(palms), 0, 0.8]), rooms.room, 0.12), {
      seconds: 0.2,
      press: 2,
    }),
    0.33,
  );
}

export const ballOnSand = () =>
  quiet(
    finish(layers([skin(175, 'sand'), 0, 1], [sandStep('ball'), 0, 0.7]), { seconds: 0.25, press: 1.4 }),
    0.065,
  );
