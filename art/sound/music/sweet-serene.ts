/** For the race game: kalimba, marimba and guitar, warm and relaxed. */
import { mode } from '../synth/modes.ts';
import { figure, Score } from '../synth/score.ts';

const one = [1, 5, 8, 10, 12],
  four = [4, 6, 8, 11, 13],
  five = [2, 5, 9, 11, 12],
  six = [3, 6, 8, 10, 13],
  two = [2, 6, 9, 11, 13];
const home = [one, six, four, five],
  away = [four, one, two, five],
  last = [four, five, one, one];

export function sweetSerene(): Score {
  const s = new Score({ name: 'sweet-serene', bar: 2.25, bars: 28, mode: mode('mahur', 'F4'), breath: 0.25 });

  const kalimba = s.track('kalimba', {
    voice: { program: 108 },
    ring: 0.9,
    level: 0,
    pan: 0.2,
    room: -11,
    human: 6,
  });
  const guitar = s.track('guitar', {
    voice: { program: 24 },
    ring: 0.5,
    transpose: -12,
    level: -3,
    pan: -0.3,
    room: -14,
    eq: [
      ['hp', 130, 0.7],
      ['high', 3500, 0.7, -3],
    ],
    human: 7,
  });
  const marimba = s.track('marimba', {
    voice: { program: 12 },
    ring: 0.3,
    level: -5,
    pan: 0.45,
    room: -10,
    human: 5,
  });
  const bass = s.track('bass', {
    voice: { program: 33 },
    ring: 0.05,
    transpose: -24,
    level: -8,
    room: -20,
    drive: 3,
    eq: [['peak', 700, 0.8, 5]],
    human: 4,
  });
  const pad = s.track('pad', {
    voice: { program: 89 },
    ring: 0.5,
    level: -13,
    room: -8,
    eq: [
      ['hp', 220, 0.7],
      ['lp', 2400, 0.7],
    ],
    human: 0,
  });
  const hands = s.drums(
    'hands',
    { D: 'tom', b: 'bak', t: 'tip', r: 'shake' },
    { level: -9, pan: 0.05, room: -14 },
  );

  const sway = 'a . c d . c b? . | a? . d c . b? c .',
    answer = '. . e? . d . c? . | . . . d? . e . .';
  const strum = 'a . b+c . . b . c? | a . b+c . b? . c .',
    roots = {
      home: '1 . . 1? 5 . . . | 6 . . 6? 3 . . . | 4 . . 4? 8 . . . | 5 . . 5? 2 . 5? .',
      away: '4 . . 4? 8 . . . | 1 . . 1? 5 . . . | 2 . . 2? 6 . . . | 5 . . 5? 2 . 5? .',
    };
  const beat = 'D? . t? r b? . t? r',
    light = 't? . r . t? . r t?';

  guitar
    .play(0, figure(strum, home), { velocity: 62 })
    .play(4, figure(strum, home), { velocity: 66 })
    .play(8, figure(strum, away), { velocity: 68 });
  guitar
    .play(12, figure(strum, home), { velocity: 66 })
    .play(16, figure('a . . c . b? . .', away), { velocity: 58 });
  guitar
    .play(20, figure(strum, home), { velocity: 68 })
    .play(
      24,
      figure('a . b+c . . b . c? | a . b+c . . . . . | a . c . . b? . . | a+b+c . . . . . . .', last),
      { velocity: 60 },
    );

  kalimba
    .play(2, figure(answer, [four, five]), { velocity: 56 })
    .play(4, figure(sway, home), { velocity: 66 })
    .play(8, figure(sway, away), { velocity: 70 });
  kalimba
    .play(12, figure(answer, home), { velocity: 60 })
    .play(16, figure('c . d . e . d? . | d . . c? . . b? .', away), { velocity: 64 });
  kalimba
    .play(20, figure(sway, home), { velocity: 70 })
    .play(24, figure('a . c d . c b? . | a? . c . . b? . . | c? . d . e? . . . | d . . . . . . .', last), {
      velocity: 60,
    });

  marimba
    .play(8, figure('. c? . b . c . . | . b? . c . d? . .', away), { velocity: 58 })
    .play(12, figure('c . b . c? d . b? | c . b? . d . c . ', home), { velocity: 64 });
  marimba.play(20, figure('. c? . b . c . . | . b? . c . d? . .', home), { velocity: 60 });

  bass
    .play(4, roots.home, { velocity: 72 })
    .play(8, roots.away, { velocity: 76 })
    .play(12, roots.home, { velocity: 74 });
  bass
    .play(20, roots.home, { velocity: 76 })
    .play(24, '4 . . . 8 . . . | 5 . . . 2 . . . | 1 . . . 5? . . . | 1 . . . . . . .', { velocity: 68 });
  hands
    .play(4, light, { velocity: 60, times: 4 })
    .play(8, beat, { velocity: 66, times: 8 })
    .play(18, light, { velocity: 54, times: 2 })
    .play(20, beat, { velocity: 68, times: 4 })
    .play(24, light, { velocity: 50, times: 2 });
  pad
    .play(0, '1+5 _ | 3+6 _ | 4+8 _ | 5+9 _', { velocity: 58, times: 2 })
    .play(8, '4+8 _ | 3+8 _ | 4+6 _ | 5+9 _', { velocity: 62 })
    .play(12, '1+5 _ | 3+6 _ | 4+8 _ | 5+9 _', { velocity: 60 });
  pad.play(
    16,
    '4+8 _ | 3+8 _ | 4+6 _ | 5+9 _ | 1+5 _ | 3+6 _ | 4+8 _ | 5+9 _ | 4+8 _ | 5+9 _ | 1+5 _ | _ _',
    { velocity: 62 },
  );
  return s;
}
