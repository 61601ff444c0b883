/** The race game's tokens and the cues of its end. */
import { sweep } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { layers, level, noise, points, shape, tone, type Wave } from '../synth/wave.ts';
import { phrase } from './cues.ts';
import { board } from './table.ts';

export const tokenStep = (seed: string, hz: number) =>
  finish(inRoom(board(hz, seed, { hard: 0.75, ring: 0.55 }), rooms.table, 0.15), {
    seconds: 0.1,
    press: 1.3,
  });

/** A popping cork, then the token lands on the track. */
export function tokenEntry(): Wave {
  const pop = shape(
    tone(0.07, (t) => 330 + 9500 * t),
    points([0, 0], [0.003, 1], [0.03, 0.7], [0.07, 0]),
  );
  const puff = shape(noise(0.03, 'pop'), points([0, 1], [0.03, 0]));
  return finish(
    inRoom(
      layers([pop, 0, 0.9], [puff, 0, 0.12], [level(board(520, 'enter', { hard: 0.7 })), 0.13, 1]),
      rooms.table,
      0.25,
    ),
    { seconds: 0.3, press: 1.3 },
  );
}

/** A hard knock, then the captured token whistles through the air. */
export function tokenCapture(): Wave {
  const knock = layers(
    [level(board(410, 'knock', { hard: 0.9 })), 0, 1],
    [level(board(1350, 'knock2', { hard: 1, ring: 0.5 })), 0, 0.5],
  );
  const fall = shape(
    tone(0.27, (t) => 1250 * 0.16 ** (t / 0.27)),
    points([0, 0], [0.03, 1], [0.2, 0.6], [0.27, 0]),
  );
  const air = shape(
    sweep(noise(0.27, 'flight'), 'bp', (t) => 3200 - 8000 * t, 1.4),
    points([0, 0], [0.05, 1], [0.27, 0]),
  );
  return finish(
    inRoom(
      layers(
        [knock],
        [fall, 0.05, 0.24],
        [level(air), 0.05, 0.13],
        [level(board(300, 'home', { hard: 0.5 })), 0.34, 0.6],
      ),
      rooms.table,
      0.25,
    ),
    { seconds: 0.46, press: 1.3 },
  );
}

/** Rising notes; the token lands on wood with the last one. */
export const tokenHome = () =>
  finish(
    inRoom(
      layers(
        [phrase({ program: 108 }, 'C5@0 G5@0.09 C6@0.18 E6@0.27!', 0.9), 0, 0.6],
        [phrase({ program: 15 }, 'C5@0 G5@0.09 C6@0.18 E6@0.27!', 0.9), 0, 0.5],
        [phrase({ program: 12 }, 'C4@0 G4@0.09 C5@0.18 C5@0.27! G5@0.27!', 0.9), 0, 0.6],
        [phrase({ program: 9 }, 'E6@0.27 C7@0.33?', 0.9), 0, 0.2],
        [level(board(780, 'hop', { hard: 0.7 })), 0, 0.3],
        [level(board(470, 'arrived', { hard: 0.7, ring: 1.3 })), 0.27, 0.6],
      ),
      rooms.room,
      0.18,
    ),
    { seconds: 0.7, fade: 0.35 },
  );
