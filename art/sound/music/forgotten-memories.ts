/**
 * For board games: a piano with the pedal down, a pad, and sometimes a distant santur. Slow and inconspicuous, so that
 * it does not disturb thinking.
 */
import { mode } from '../synth/modes.ts';
import { figure, Score } from '../synth/score.ts';

const tonic = [1, 5, 8, 10, 12],
  sixth = [1, 6, 8, 10, 13],
  third = [3, 7, 10, 12, 14],
  seventh = [2, 7, 9, 11, 14],
  fourth = [1, 4, 8, 11, 13],
  fifth = [2, 5, 9, 12, 14];
const ask = [tonic, sixth, third, seventh],
  answer = [fourth, tonic, sixth, fifth],
  home = [sixth, seventh, tonic, tonic];

export function forgottenMemories(): Score {
  const s = new Score({
    name: 'forgotten-memories',
    bar: 3.75,
    bars: 18,
    mode: mode('minor', 'D4'),
    breath: 0.25,
    lufs: -19,
  });

  const piano = s.track('piano', {
    voice: { program: 0 },
    ring: 0.9,
    level: 0,
    pan: -0.12,
    room: -9,
    eq: [
      ['high', 3200, 0.7, -5],
      ['hp', 110, 0.7],
    ],
    human: 9,
  });
  const left = s.track('left hand', {
    voice: { program: 0 },
    ring: 0.5,
    transpose: -12,
    level: -3,
    pan: -0.25,
    room: -12,
    eq: [['high', 2600, 0.7, -6]],
    human: 8,
  });
  const pad = s.track('pad', {
    voice: { program: 89 },
    ring: 0.8,
    level: -10,
    room: -8,
    eq: [
      ['hp', 190, 0.7],
      ['lp', 2200, 0.7],
    ],
    human: 0,
  });
  const santur = s.track('santur', {
    voice: { program: 15 },
    ring: 2,
    level: -9,
    pan: 0.4,
    room: -5,
    eq: [
      ['hp', 240, 0.7],
      ['high', 4500, 0.7, -5],
    ],
    echo: { seconds: 0.9375, level: 0.3 },
    human: 8,
  });
  const kalimba = s.track('kalimba', {
    voice: { program: 108 },
    ring: 1.2,
    transpose: 12,
    level: -10,
    pan: 0.2,
    room: -6,
    human: 8,
  });

  piano.play(0, figure('b? . c . d . c? .', ask), { velocity: 50 });
  piano.play(4, figure('b? c . d . c? e . | b? c . d . c? . .', [...answer]), { velocity: 54 });
  piano.play(8, figure('c? . d e? . d c? . | b? c . d . c? e . ', ask), { velocity: 58 });
  piano.play(12, figure('b? . c . d . . . | c? . d . . . . .', [fourth, tonic]), { velocity: 48 });
  piano.play(
    14,
    figure('b? c . d . c? . . | b? c . d . . . . | b? . c . d . . . | c? . . . d? . c? .', home),
    {
      velocity: 50,
    },
  );

  left.play(0, '1 _ _ . | 6, _ _ . | 3 _ _ . | 7, _ _ .', { velocity: 54 });
  left.play(4, '4, _ _ 1? | 1 _ _ 5,? | 6, _ _ 3? | 5, _ _ 2?', { velocity: 56 });
  left.play(8, '1 _ _ 5,? | 6, _ _ 3? | 3 _ _ 7,? | 7, _ _ 4?', { velocity: 58 });
  left.play(12, '4, _ _ _ | 1 _ _ _ | 6, _ _ 3? | 7, _ _ 4? | 1 _ _ 5,? | 1 _ _ 5,?', { velocity: 52 });

  pad.play(0, '1+5 _ | 1+6 _ | 3+7 _ | 2+7 _ | 1+4 _ | 1+5 _ | 3+6 _ | 2+5 _', { velocity: 58 });
  pad.play(8, '1+5 _ | 1+6 _ | 3+7 _ | 2+7 _ | 1+4 _ | 1+5 _ | 1+6 _ | 2+7 _ | 1+5 _ | _ _', {
    velocity: 60,
  });

  santur.play(3, '. . . . . . 9? 11? | 8 . . . . . . .', { velocity: 50 });
  santur.play(7, '. . . . . 9? 12? . | 10 . . . 8? . . .', { velocity: 52 });
  santur.play(11, '. . . . 11? . 9? . | 8^ . . . . . . . | . . 12? . 10? . 8? .', { velocity: 54 });
  kalimba.play(6, '. . . . 8? . . . | . . 9? . . . . .', { velocity: 50 });
  kalimba.play(13, '. . . . . . 10? 12? | . . . . 8? . . . | . . . . 9? . . . | . . . . 8? . . .', {
    velocity: 52,
  });
  return s;
}
