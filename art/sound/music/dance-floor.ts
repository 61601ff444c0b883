/**
 * Dance track, 124 beats a minute. The dance floor's lights follow its bass and its onsets, so the other tracks are
 * ducked under every kick and the master keeps headroom.
 */

import { mode } from '../synth/modes.ts';
import { rooms } from '../synth/room.ts';
import { Score } from '../synth/score.ts';

export function danceFloor(): Score {
  const bar = (60 / 124) * 4;
  const s = new Score({
    name: 'dance-floor',
    bar,
    bars: 32,
    mode: mode('esfahan', 'D4'),
    room: rooms.room,
    lufs: -15,
    peakDb: -2.5,
    breath: 0.05,
    swells: true,
  });

  const kick = s.drums('kick', { K: 'kick' }, { level: -3, human: 0, eq: [['peak', 900, 0.5, 9]] });
  const tops = s.drums('tops', { h: 'hat', H: 'openHat' }, { level: -12, pan: 0.15, duck: 0.3, human: 0 });
  const clap = s.drums('clap', { c: 'clap' }, { level: -5, room: -9, human: 0 });
  const hands = s.drums(
    'hands',
    { D: 'tom', b: 'bak', t: 'tip', e: 'dafEdge', r: 'shake' },
    { level: -11, pan: -0.2, room: -12, duck: 0.6, human: 3 },
  );
  const bass = s.track('bass', {
    voice: { program: 38 },
    transpose: -12,
    level: -6,
    duck: 0.97,
    drive: 2.5,
    human: 0,
    eq: [['peak', 900, 0.7, 4]],
  });
  const stab = s.track('stab', {
    voice: { program: 62 },
    level: -4,
    pan: -0.1,
    room: -10,
    duck: 0.7,
    human: 0,
    eq: [['hp', 250, 0.7]],
    echo: { seconds: (bar * 3) / 16, level: 0.3 },
  });
  const riff = s.track('riff', {
    voice: { program: 15 },
    ring: 0.4,
    level: -1,
    pan: 0.2,
    room: -10,
    duck: 0.45,
    human: 2,
    eq: [
      ['hp', 300, 0.7],
      ['high', 4000, 0.7, 3],
    ],
    echo: { seconds: (bar * 3) / 16, level: 0.28 },
  });
  const low = s.track('low', {
    voice: { program: 25, bank: 16 },
    ring: 0.2,
    transpose: -12,
    level: -6,
    pan: -0.35,
    room: -12,
    duck: 0.5,
    human: 3,
  });

  const four = 'K . . . K . . . K . . . K . . .',
    off = '. . h . . . h . . . h . . . h .',
    busy = 'h? . H . h? . H . h? . H . h? . H h?';
  // The bass starts together with the kick and swells as the ducking ends: a separate onset between the kicks would
  // make the lights flash twice.
  const pump = '. 1 _ _ . 1 _ _ . 1 _ _ . 5, _ _ | . 1 _ _ . 1 _ _ . 5, _ _ . 5, _ _';
  const pumpUp = '. 4 _ _ . 4 _ _ . 4 _ _ . 3 _ _ | . 5, _ _ . 5, _ _ . 5, _ _ . 7, _ _';
  const hook = "1' . . 7 . . 1' . 5 . . 4 5 . . . | 3^ . . 4 . . 5 . 4 . 3 . 2 . . .";
  const answer = "1' . . 7 . . 1' . 2' . . 1' 7 . . . | 5^ . . 4 . . 3 . 2 . 7, . 1 . . .";

  kick
    .play(0, four, { velocity: 100, times: 15 })
    .play(15, 'K . . . K . . . K . . . . . . .', { velocity: 100 });
  kick
    .play(16, four, { velocity: 100, times: 7 })
    .play(23, 'K . . . . . . . K . . . K . . .', { velocity: 100 });
  kick
    .play(24, four, { velocity: 100, times: 7 })
    .play(31, 'K . . . K . . . K . . . . . . .', { velocity: 100 });
  tops
    .play(0, off, { velocity: 80, times: 8 })
    .play(8, busy, { velocity: 80, times: 8 })
    .play(16, off, { velocity: 80, times: 8 })
    .play(24, busy, { velocity: 86, times: 7 })
    .play(31, off.replace(/h \.$/, '. .'), { velocity: 80 });
  clap
    .play(4, '. . . . c . . . . . . . c . . .', { velocity: 84, times: 11 })
    .play(15, '. . . . c . . . . . c . c c . .', { velocity: 84 });
  clap
    .play(16, '. . . . c . . . . . . . c . . .', { velocity: 84, times: 7 })
    .play(23, '. . . . c . . c . . c . c c c .', { velocity: 84 })
    .play(24, '. . . . c . . . . . . . c . . .', { velocity: 88, times: 7 })
    .play(31, '. . . . c . . . . . . . c . . .', { velocity: 84 });
  hands
    .play(4, '. . t t b . t . . t b . b . t t', { velocity: 70, times: 11 })
    .play(16, '. . e t b . t . . t e . b . t t', { velocity: 78, times: 15 });

  bass
    .play(0, pump, { velocity: 96, times: 3 })
    .play(6, pumpUp, { velocity: 96 })
    .play(8, pump, { velocity: 98, times: 4 });
  bass
    .play(16, `${pumpUp} | ${pump}`, { velocity: 98, times: 2 })
    .play(24, pump, { velocity: 100, times: 3 })
    .play(30, '. 1 _ _ . 1 _ _ . 5, _ _ . 5, _ _ | . 1 _ _ . 1 _ _ . 1 _ . . . . .', { velocity: 100 });

  riff
    .play(8, `${hook} | ${answer}`, { velocity: 84, times: 2 })
    .play(24, `${hook} | ${answer}`, { velocity: 90 })
    .play(28, hook, { velocity: 90 })
    .play(30, "1' . . 7 . . 1' . 2' . . 1' 7 . . . | 1' . . . 5 . . . 1 . . . . . . .", { velocity: 90 });
  low.play(24, `${hook} | ${answer}`, { velocity: 80 }).play(28, hook, { velocity: 80 });
  low.play(4, ". . 1' . . . 5 . . . 1' . . 5 . . | . . 1' . . . 5 . . . 3' . 2' . . .", {
    velocity: 74,
    times: 2,
  });
  stab.play(
    16,
    '. . . 4+8+10 . . 4+8+10 . . . 4+8+10 . . . . . | . . . 5+9+12 . . 5+9+12 . . . 5+9+12 . . . . . | . . . 3+5+8 . . 3+5+8 . . . 3+5+8 . . . . . | . . . 3+5+8 . . 3+5+8 . . 3+5+8 . . 4+8 . .',
    { velocity: 84, times: 2 },
  );
  stab.play(24, '. . . 3+5+8 . . . . . . . . . . . . | . . . . . . 3+5+8 . . . . . . . . .', {
    velocity: 78,
    times: 3,
  });
  return s;
}
