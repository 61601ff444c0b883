/** For the card table: a slow oud in Shur, answered by a setar, with a soft tombak. */
import { mode } from '../synth/modes.ts';
import { Score } from '../synth/score.ts';

export function cardEvening(): Score {
  const s = new Score({
    name: 'card-evening',
    bar: 2.4,
    bars: 26,
    mode: mode('shur', 'D4'),
    breath: 0.25,
    lufs: -19,
  });

  const oud = s.track('oud', {
    voice: { program: 24 },
    ring: 0.5,
    transpose: -12,
    level: 0,
    pan: -0.15,
    room: -13,
    eq: [
      ['peak', 600, 0.7, 5],
      ['lp', 4300, 0.7],
    ],
    human: 7,
  });
  const setar = s.track('setar', {
    voice: { program: 25, bank: 16 },
    ring: 0.5,
    level: -4,
    pan: 0.35,
    room: -11,
    eq: [
      ['hp', 260, 0.7],
      ['peak', 1900, 1, 2],
    ],
    echo: { seconds: 0.6, level: 0.2 },
    human: 7,
  });
  const santur = s.track('santur', {
    voice: { program: 15 },
    ring: 1.2,
    level: -7,
    pan: 0.1,
    room: -7,
    eq: [
      ['hp', 240, 0.7],
      ['high', 4500, 0.7, -4],
    ],
    human: 6,
  });
  const drone = s.track('drone', {
    voice: { program: 89 },
    ring: 0.5,
    level: -13,
    room: -8,
    eq: [
      ['hp', 180, 0.7],
      ['lp', 2000, 0.7],
    ],
    human: 0,
  });
  const tombak = s.drums(
    'tombak',
    { D: 'tom', b: 'bak', t: 'tip', s: 'snap' },
    { level: -7, pan: 0.05, room: -15, eq: [['high', 320, 0.7, 4]] },
  );
  const daf = s.drums('daf', { O: 'daf', r: 'shake' }, { level: -13, pan: -0.3, room: -10 });

  const walk = '1 . 5? 8 . 5 4? . | 3^ . 4 3 . 2 1 . | 4 . 8? 7 . 5 4? . | 5^ . 4 3 . 2 1 .';
  const think = '1 . . 2? 3 . 2 . | 1 . 7,? . 1 . . . | 4 . . 5? 4^ . 3 . | 2 . 3? . 1 . . .';
  const high = '8 . 7 . 8? 7 5 . | 7^ . 5 . 4 . 5? . | 5 . 4 . 5? 4 3 . | 4^ . 3 . 2 . 1? .';
  const nod = '. . . 8? . . 5? . | . . . . 5 . 8? . | . . . 8? . . 4? . | . . . . 5 8? . .';
  const beat = 'D . t? . b . t t? | D . t? t b? . t? .';

  oud
    .play(0, think, { velocity: 66 })
    .play(4, walk, { velocity: 72 })
    .play(8, think, { velocity: 72 })
    .play(12, high, { velocity: 74 });
  oud
    .play(16, '1 . . . 5, . . . | 1 . . . . . 5,? . | 4, . . . 1 . . . | 1 . . . 5, . . .', { velocity: 68 })
    .play(20, walk, { velocity: 72 })
    .play(24, '1 . 5? 8 . 5 4? . | 1+5 . . . 4? . 3? 2?', { velocity: 60 });
  setar
    .play(4, nod, { velocity: 58 })
    .play(8, nod, { velocity: 62 })
    .play(12, '1+5 . . . . . . . | 1+5 . . . . . 4? . | 1+4 . . . . . . . | 1+5 . . . . . . .', {
      velocity: 56,
    });
  setar
    .play(16, think.replaceAll('7,', '5'), { velocity: 66 })
    .play(20, nod, { velocity: 60 })
    .play(25, '. . 5? . . 8? . .', { velocity: 54 });
  santur
    .play(3, '. . . . . . 5? 8', { velocity: 50 })
    .play(11, '. . . . 5? 7? 8 .', { velocity: 54 })
    .play(16, '8 . . . . . . . | . . . . 8? . . . | 8 . . . . . 11? . | 8^ . . . . . . .', { velocity: 52 })
    .play(23, '. . . . . . 5? 8 | . . . . . . . .', { velocity: 48 });
  tombak
    .play(2, 'D? . . . t? . . . | D? . . . t? . t? .', { velocity: 56 })
    .play(4, beat, { velocity: 62, times: 6 })
    .play(16, 'D? . . t? . . t? . ', { velocity: 54, times: 4 })
    .play(20, beat, { velocity: 62, times: 2 })
    .play(24, 'D? . . t? . . . . | D? . . t? . . t? .', { velocity: 50 });
  daf
    .play(8, 'O? . . . . . r? .', { velocity: 60, times: 8 })
    .play(20, 'O? . . . . . r? .', { velocity: 56, times: 4 });
  drone
    .play(0, '1+5 _ | _ _ | 1+4 _ | 1+5 _', { velocity: 58, times: 6 })
    .play(24, '1+5 _ | _ _', { velocity: 52 });
  return s;
}
