/**
 * For games with a bomb or a revolver: tense, but playful. Homayoun on D, with its wide step from the koron to the
 * third; a clock ticks.
 */
import { mode } from '../synth/modes.ts';
import { Score } from '../synth/score.ts';

export function tenseTable(): Score {
  const s = new Score({ name: 'tense-table', bar: 2, bars: 24, mode: mode('homayoun', 'D4'), breath: 0.2 });

  const bass = s.track('bass', {
    voice: { program: 32 },
    ring: 0.05,
    transpose: -24,
    level: -6,
    room: -20,
    drive: 5,
    eq: [
      ['peak', 700, 0.8, 5],
      ['hp', 45, 0.7],
    ],
    human: 4,
  });
  const pizz = s.track('pizz', {
    voice: { program: 45 },
    ring: 0.1,
    level: -5,
    pan: -0.2,
    room: -12,
    human: 5,
  });
  const oud = s.track('oud', {
    voice: { program: 24 },
    ring: 0.3,
    transpose: -12,
    level: -2,
    pan: -0.35,
    room: -14,
    eq: [
      ['peak', 210, 1, 3],
      ['lp', 4200, 0.7],
    ],
    human: 5,
  });
  const santur = s.track('santur', {
    voice: { program: 15 },
    ring: 0.5,
    level: -3,
    pan: 0.35,
    room: -11,
    eq: [['hp', 220, 0.7]],
    echo: { seconds: 0.375, level: 0.25 },
    human: 4,
  });
  const strings = s.track('strings', {
    voice: { program: 44 },
    ring: 0.3,
    transpose: -12,
    level: -9,
    room: -7,
    eq: [['lp', 3500, 0.7]],
    human: 0,
  });
  const clock = s.track('clock', { voice: { program: 115 }, level: -9, pan: 0.15, room: -10, human: 0 });
  const tombak = s.drums(
    'tombak',
    { D: 'tom', b: 'bak', t: 'tip', s: 'snap' },
    { level: -4, pan: 0.1, room: -14 },
  );
  const daf = s.drums('daf', { O: 'daf', e: 'dafEdge', r: 'shake' }, { level: -5, pan: -0.12, room: -10 });

  const heart = 'O . . . . . . . O? . . . . . . .';
  const walk = '1 . . 1? . . 2 . | 1 . . 1? 7,? . 5, . | 1 . . 1? . . 2 . | 4 . 3 . 2 . 2? .';
  const tick = 'D6 . D6? . D6 . D6? .',
    tock = 'D6 D5? D6? D5? D6 D5? D6? D5?';

  bass.play(0, walk, { velocity: 84 }).play(4, walk, { velocity: 90, times: 2 });
  // The same bass line two octaves higher, for phones, which cannot play the low one.
  pizz.play(4, walk, { velocity: 76, times: 2 });
  daf.play(0, heart, { velocity: 76, times: 12 });
  clock.play(0, tick, { velocity: 70, times: 12 });
  pizz.play(2, '. . . . . . 3? 2? | 1 . . . . . . .', { velocity: 70 });

  // The santur repeats a small figure around the tonic.
  const turn = '1 . 2? 1 . 2? 1 . 3 . 2? 1 . . 2? . | 1 . 2? 1 . 2? 1 . 7, . 1? . . . . .';
  santur
    .play(4, turn, { velocity: 62, times: 2 })
    .play(8, '5 . 6? 5 . 4? 3 . 4 . 3? 2 . . 3? . | 1 . 2? 1 . 2? 1 . 7, . 1? . . . . .', {
      velocity: 68,
      times: 2,
    });
  tombak
    .play(4, 'D . t? t b . t? . D? . t . b . t? t?', { velocity: 66, times: 7 })
    .play(11, 'D . t? t b . t? . s? s? s s s! s! . .', { velocity: 72 });
  oud.play(8, '. . . . 1 . . 2? | 3^ . 2 . 1 . . . | . . . . 4 . . 3? | 2^ . . . 1 . . .', { velocity: 80 });
  strings.play(8, '1+5 _ _ _ | _ _ _ _ | 1+6 _ _ _ | 2+5 _ _ _', { velocity: 66 });

  // Only the clock and one long note.
  strings.play(12, '1+2 _ _ _ | _ _ _ _ | 1+4 _ _ _ | 3+6 _ _ _', { velocity: 74 });
  clock.play(12, tock, { velocity: 74, times: 4 });
  daf.play(12, 'O . . . . . . . . . . . . . . . | O . . . . . . . O? . . . . . r? r?', {
    velocity: 84,
    times: 2,
  });
  bass.play(12, '1 . . . . . . . | . . . . . . 2? . | 1 . . . . . . . | 3 . . . 2 . 2 .', { velocity: 84 });
  pizz.play(13, '. . . 5? . 4? . 3? | . . . . . . . . | 2 . 3? . 4 . 5 6', { velocity: 72 });
  santur.play(15, '6% _ _ _ _ _ _ .', { velocity: 52 });

  // All instruments, then a sudden stop with only the heartbeat left.
  bass
    .play(16, walk, { velocity: 96 })
    .play(20, '1 . . 1? . . 2 . | 1 . . 1? . . 2 . | 1 . . . . . . .', { velocity: 90 });
  santur
    .play(16, turn, { velocity: 74 })
    .play(18, '5 . 6? 5 . 4? 3 . 4 . 3? 2 . . 3? . | 1 . 2? 1 . 3? 2 . 5 . 4? 3 . 2? 2 .', { velocity: 76 })
    .play(20, turn, { velocity: 70 });
  oud.play(
    16,
    '1 . . 2? 3 . 2 . | 1 . . . 5, . . . | 4 . . 3? 2 . 3 . | 2^ . . . 1 . 2 . | 1 . . 2? 3 . 2 . | 1 . . . 5, . . .',
    { velocity: 84 },
  );
  pizz
    .play(16, walk, { velocity: 82 })
    .play(20, '1 . . 1? . . 2 . | 1 . . 1? . . 2 . | 1 . . . . . . .', { velocity: 78 });
  strings.play(16, '1+5 _ _ _ | _ _ _ _ | 1+6 _ _ _ | 2+5 _ _ _ | 1+5 _ _ _ | _ _ . .', { velocity: 80 });
  tombak
    .play(16, 'D . t? t b . t? t D . t b? b . t t?', { velocity: 78, times: 5 })
    .play(21, 'D . t? t b . t? . s? s? s s s! s! . .', { velocity: 80 });
  daf
    .play(16, 'O . . . e . . r? O . . r? e . . .', { velocity: 86, times: 6 })
    .play(22, heart, { velocity: 74 })
    .play(23, 'O? . . . . . . . . . . . . . . .', { velocity: 66 });
  clock.play(16, tick, { velocity: 70, times: 7 }).play(23, 'D6 . D6? . D6? . D6? .', { velocity: 52 });
  santur.play(22, '1 . . . . . . . . . . . . . . .', { velocity: 60 });
  return s;
}
