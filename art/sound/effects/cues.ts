/** Musical cues. All are in C like the app's music (Mahur), so that they fit over it, and use the same instruments. */

import { stroke } from '../synth/drums.ts';
import { filter } from '../synth/filter.ts';
import { finish } from '../synth/finish.ts';
import { noteNumber } from '../synth/modes.ts';
import { inRoom, rooms } from '../synth/room.ts';
import { playNotes, type Voice } from '../synth/soundfont.ts';
import { strike } from '../synth/strike.ts';
import { gain, layers, level, noise, peak, pluck, shape, type Wave } from '../synth/wave.ts';
import { board } from './table.ts';

/** "C5@0 E5@0.1!": notes with their times; ! is an accent, ? soft, :2 the length in seconds. */
export function phrase(voice: Voice, text: string, seconds: number, velocity = 90): Wave {
  const notes = text
    .trim()
    .split(/\s+/)
    .map((word) => {
      const m = /^([A-G][b#ks]?\d)@([\d.]+?)(?::([\d.]+))?([!?]?)$/.exec(word);
      if (!m) throw new Error(`not a timed note: ${word}`);
      const exact = noteNumber(m[1]!),
        note = Math.ceil(exact);
      return {
        note,
        cents: (exact - note) * 100,
        at: Number(m[2]),
        seconds: Number(m[3] ?? 1.5),
        velocity: velocity * (m[4] === '!' ? 1.25 : m[4] === '?' ? 0.65 : 1),
      };
    });
  const [l, r] = playNotes(voice, notes, seconds);
  const b = l.map((v, i) => v + r[i]!);
  return gain(b, 1 / peak(b));
}

const santur = { program: 15 },
  kalimba = { program: 108 },
  celesta = { program: 8 },
  glock = { program: 9 },
  marimba = { program: 12 },
  brass = { program: 61 },
  trumpet = { program: 56 },
  strings = { program: 48 },
  oud = { program: 24 },
  muted = { program: 59 };

/** Two plucked strings over marimba bars, each struck with a small wooden hammer. */
export const yourTurn = () =>
  finish(
    inRoom(
      layers(
        [phrase(santur, 'G5@0 C6@0.12!', 0.8), 0, 0.7],
        [phrase(kalimba, 'G5@0 C6@0.12', 0.8), 0, 0.5],
        [phrase(marimba, 'G4@0 C5@0.12! E5@0.12', 0.8), 0, 0.6],
        [phrase(celesta, 'G6@0? C7@0.12', 0.8), 0, 0.15],
        [level(board(880, 'turn', { hard: 0.7 })), 0, 0.45],
        [level(board(1170, 'turn2', { hard: 0.8 })), 0.12, 0.9],
      ),
      rooms.room,
      0.16,
    ),
    { seconds: 0.6, fade: 0.3 },
  );

export const bright = () =>
  finish(
    inRoom(
      layers(
        [phrase(glock, 'E6@0 G6@0.05 C7@0.1!', 0.9), 0, 0.8],
        [phrase(kalimba, 'E6@0 G6@0.05 C7@0.1', 0.9), 0, 0.6],
      ),
      rooms.room,
      0.2,
    ),
    { seconds: 0.6, fade: 0.35 },
  );

/** A rising chord with strings, daf and a santur roll at the top. */
export function fanfare(): Wave {
  const call = 'G4@0:0.11 C5@0.14:0.11 E5@0.28:0.11 G5@0.42:0.26! E5@0.7:0.12 G5@0.84:0.95!';
  const chord = 'C4@0.84:0.95 E4@0.84:0.95 G4@0.84:0.95 C5@0.84:0.95';
  const roll = Array.from(
    { length: 13 },
    (_, k) => `${k % 2 ? 'G5' : 'C6'}@${(0.84 + k * 0.068).toFixed(3)}:0.5${k < 9 ? '' : '?'}`,
  ).join(' ');
  return finish(
    inRoom(
      layers(
        [phrase(trumpet, call, 2.3, 96), 0, 0.55],
        [phrase(brass, `${call} ${chord}`, 2.3, 92), 0, 0.7],
        [phrase(strings, chord, 2.3), 0, 0.25],
        [phrase(santur, `C5@0.42 E5@0.42 ${roll}`, 2.3), 0, 0.4],
        [phrase(glock, 'C6@0.84 E6@0.9 G6@0.96 C7@1.02', 2.3), 0, 0.25],
        [stroke('daf'), 0, 0.35],
        [stroke('dafEdge'), 0.28, 0.25],
        [stroke('daf', 1), 0.42, 0.45],
        [stroke('dafEdge', 1), 0.7, 0.3],
        [stroke('daf', 2), 0.84, 0.65],
        [stroke('shake'), 0.9, 0.5],
      ),
      rooms.hall,
      0.3,
    ),
    { seconds: 2.1, fade: 0.7 },
  );
}

/** Four falling steps in Shur, the last with a koron: regretful, not sad. */
export const falling = () =>
  finish(
    inRoom(
      layers(
        [phrase(oud, 'G4@0 F4@0.24 Ek4@0.48 C4@0.8!', 2.2, 95), 0, 0.8],
        [phrase(muted, 'G4@0:0.2 F4@0.24:0.2 Ek4@0.48:0.28 C4@0.8:0.7', 2.2, 70), 0, 0.3],
        [phrase(marimba, 'G4@0 F4@0.24 Ek4@0.48 C4@0.8 G3@0.8', 2.2), 0, 0.5],
        [filter(stroke('tom'), 'lp', 900), 0.8, 0.35],
      ),
      rooms.hall,
      0.22,
    ),
    { seconds: 1.9, fade: 0.7 },
  );

/** Two soft falling notes and a wooden latch, like a closing door. */
export const playerLeft = () =>
  finish(
    inRoom(
      layers(
        [phrase(kalimba, 'G5@0? D5@0.13?', 0.9), 0, 0.5],
        [phrase(oud, 'G4@0? D4@0.13?', 0.9), 0, 0.6],
        [phrase(marimba, 'G4@0? D4@0.13?', 0.9), 0, 0.4],
        [level(board(620, 'latch', { hard: 0.7 })), 0, 0.35],
        [level(board(390, 'door', { hard: 0.6, ring: 1.3 })), 0.13, 0.6],
      ),
      rooms.room,
      0.18,
    ),
    { seconds: 0.55, fade: 0.3, peakDb: -9 },
  );

/** A stone block lands, then rising notes for the floors of the castle. */
export function castleUpgrade(): Wave {
  const stone = layers(
    [
      strike(
        [
          [96, 0.3, 1],
          [171, 0.22, 0.9],
          [263, 0.16, 0.8],
          [410, 0.1, 0.6],
          [690, 0.06, 0.45],
        ],
        { contactMs: 1.4, noise: 0.7, noiseHz: 900, seed: 'stone' },
      ),
      0,
      1,
    ],
    [shape(filter(noise(0.35, 'dust'), 'bp', 1500, 0.6), pluck(0.3, 0.01)), 0.01, 0.12],
  );
  const steps = 'C4@0:0.12 E4@0.13:0.12 G4@0.26:0.12 C5@0.39:0.12 E5@0.52:0.12 G5@0.65:1.1!';
  const chord = 'C4@0.65:1.1 E4@0.65:1.1 G4@0.65:1.1 C5@0.65:1.1';
  return finish(
    inRoom(
      layers(
        [gain(stone, 1 / peak(stone)), 0, 0.8],
        [phrase(brass, `${steps} ${chord}`, 2.2, 90), 0.1, 0.6],
        [phrase(strings, chord, 2.2), 0.1, 0.25],
        [
          phrase(santur, 'C5@0 E5@0.13 G5@0.26 C6@0.39 E6@0.52 G6@0.65! C7@0.72? G6@0.79? C7@0.86?', 2.2),
          0.1,
          0.45,
        ],
        [phrase(glock, 'G6@0.65 C7@0.73 E7@0.81?', 2.2), 0.1, 0.22],
        [stroke('daf', 1), 0.75, 0.5],
      ),
      rooms.hall,
      0.28,
    ),
    { seconds: 2, fade: 0.8 },
  );
}
