/** Chess and quoridor: all sounds but the plain move and capture. */
import { stroke } from '../synth/drums.ts';
import { filter, sweep } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { strike } from '../synth/strike.ts';
import { layers, level, noise, pluck, points, shape, tone, type Wave } from '../synth/wave.ts';
import { phrase } from './cues.ts';
import { board } from './table.ts';

/** Air and strings rise for half a second, then the king falls on the board. */
export function checkmate(): Wave {
  const rise = 0.52;
  const swell = (t: number) => Math.min(1, t / rise) ** 2.4 * (t > rise ? Math.exp((rise - t) / 0.03) : 1);
  const air = shape(
    sweep(noise(0.7, 'mate'), 'bp', (t) => 380 + 2600 * Math.min(1, t / rise) ** 2, 1.1),
    swell,
  );
  const strings = shape(phrase({ program: 48 }, 'C4@0:0.6 G4@0:0.6 C5@0:0.6', 0.7), swell);
  const hit = layers(
    [level(board(190, 'mate', { hard: 0.75, ring: 1.8 })), 0, 1],
    [stroke('daf'), 0, 0.9],
    [
      level(
        shape(
          tone(0.5, (t) => 74 + 90 * Math.exp(-t / 0.03)),
          pluck(0.5, 0.002),
        ),
      ),
      0,
      0.45,
    ],
    [level(board(420, 'mate2', { hard: 0.9 })), 0.13, 0.3],
    [level(board(450, 'mate3', { hard: 0.8 })), 0.21, 0.16],
  );
  const chord = phrase({ program: 15 }, 'C3@0 G3@0.01 C4@0.02 Eb4@0.03 G4@0.04 C5@0.05!', 1.2);
  const low = phrase({ program: 61 }, 'C3@0:0.7 G3@0:0.7 C4@0:0.7', 1.2);
  const mix = layers(
    [level(air), 0, 0.32],
    [strings, 0, 0.3],
    [hit, rise, 1],
    [chord, rise, 0.6],
    [low, rise, 0.4],
  );
  return finish(inRoom(mix, rooms.hall, 0.3), { seconds: 1.65, fade: 0.7, loud: 2 });
}

/** A round disc is put down on felt-lined wood. */
export function pawnStep(seed: string, hz: number): Wave {
  const felt = shape(filter(noise(0.03, seed), 'lp', 1800), pluck(0.03, 0.003));
  return finish(
    inRoom(
      layers([level(board(hz, seed, { hard: 0.45, ring: 0.8 })), 0.004, 1], [level(felt), 0, 0.22]),
      rooms.table,
      0.25,
    ),
    {
      seconds: 0.18,
      press: 1.3,
    },
  );
}

/** A push off, a little air, a firm landing. */
export function pawnJump(): Wave {
  const air = shape(
    sweep(noise(0.18, 'hop'), 'bp', points([0, 700], [0.08, 1900], [0.18, 900]), 1.4),
    points([0, 0], [0.08, 1], [0.18, 0]),
  );
  const push = level(board(640, 'push', { hard: 0.5, ring: 0.6 }));
  const land = level(board(340, 'land', { hard: 0.65 }));
  return finish(
    inRoom(layers([push, 0, 0.45], [level(air), 0.015, 0.16], [land, 0.17, 1]), rooms.table, 0.28),
    { seconds: 0.36, press: 1.4 },
  );
}

/** A plank slides out of its groove. */
export function wallPickup(): Wave {
  const rub = shape(
    sweep(noise(0.1, 'rub'), 'bp', (t) => 1300 + 14000 * t, 1.2),
    points([0, 0.3], [0.05, 1], [0.1, 0]),
  );
  return finish(
    inRoom(
      layers([level(rub), 0, 0.3], [level(board(760, 'lift', { hard: 0.6, ring: 0.8 })), 0.045, 1]),
      rooms.table,
      0.2,
    ),
    { seconds: 0.16, press: 1.3 },
  );
}

/** The same plank hammered into place: a long body, so deeper and longer than any pawn. */
export function wallPlacement(): Wave {
  const slot = level(board(880, 'slot', { hard: 0.9, ring: 0.6 }));
  const slam = layers(
    [level(board(215, 'slam', { hard: 0.8, ring: 2.6 }))],
    [level(board(470, 'grain', { hard: 0.9, ring: 2.2 })), 0, 0.9],
  );
  const rattle = level(
    strike(
      [
        [620, 0.05, 1],
        [1130, 0.03, 0.7],
        [1890, 0.02, 0.5],
      ],
      { contactMs: 0.3, noise: 0.4, seed: 'rattle' },
    ),
  );
  return finish(
    inRoom(
      layers([slot, 0, 0.35], [level(slam), 0.03, 1], [rattle, 0.03, 0.5], [rattle, 0.075, 0.25]),
      rooms.table,
      0.35,
    ),
    { seconds: 0.36, press: 4.5, loud: 4 },
  );
}

/** Two dull knocks on a hollow block, the second one lower: a mild "no". */
export const invalidAction = () =>
  finish(
    inRoom(
      layers(
        [level(board(560, 'no', { hard: 0.35, ring: 1.8 })), 0, 0.8],
        [level(board(420, 'no2', { hard: 0.35, ring: 2.2 })), 0.11, 1],
      ),
      rooms.table,
      0.2,
    ),
    { seconds: 0.28, fade: 0.12, press: 2.2 },
  );
