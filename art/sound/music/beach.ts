/** For the beach court: short strings, marimba and hand drum. */
import { mode } from '../synth/modes.ts';
import { figure, Score } from '../synth/score.ts';

const one = [1, 3, 5, 8, 10],
  four = [1, 4, 6, 8, 11],
  five = [2, 5, 7, 9, 12],
  six = [1, 3, 6, 8, 10];
const round = [one, four, five, one],
  other = [six, four, one, five];

export function beach(): Score {
  const s = new Score({ name: 'beach', bar: 2.1, bars: 24, mode: mode('major', 'F4'), breath: 0.25 });

  const strings = s.track('strings', {
    voice: { program: 24 },
    ring: 0.05,
    level: -1,
    pan: -0.3,
    room: -15,
    eq: [
      ['hp', 200, 0.7],
      ['high', 3000, 0.7, 2],
    ],
    human: 5,
  });
  const marimba = s.track('marimba', {
    voice: { program: 12 },
    ring: 0.3,
    transpose: 0,
    level: 0,
    pan: 0.25,
    room: -12,
    human: 5,
  });
  const steel = s.track('steel', {
    voice: { program: 114 },
    ring: 0.3,
    level: -4,
    pan: 0.05,
    room: -9,
    echo: { seconds: 0.39375, level: 0.22 },
    human: 5,
  });
  const bass = s.track('bass', {
    voice: { program: 33 },
    ring: 0.02,
    transpose: -24,
    level: -6,
    drive: 3,
    eq: [
      ['peak', 800, 0.8, 5],
      ['hp', 45, 0.7],
    ],
    human: 3,
  });
  const hands = s.drums(
    'hands',
    { D: 'tom', b: 'bak', t: 'tip', r: 'shake', c: 'clap' },
    { level: -6, room: -14 },
  );

  const chop = '. . a+b+c . . a+b+c a+b+c? . | . . a+b+c . a+b+c? . a+b+c .';
  const skip = 'c . . d . . c . | b? . c . . d? . .',
    call = 'd . d? . e . d . | . c . . b? . . .';
  const low = (chord: number) => `${chord} . . ${chord}? ${chord + 4} . ${chord}? .`;
  const roots = [1, 4, 5, 1].map(low).join(' | '),
    otherRoots = [6, 4, 1, 5].map(low).join(' | ');
  const beat = 'D . r t b . r t? | D . r t b? t r b';

  strings
    .play(0, figure(chop, round), { velocity: 70, times: 2 })
    .play(8, figure(chop, other), { velocity: 72 })
    .play(12, figure(chop, round), { velocity: 72 })
    .play(16, figure(chop, other), { velocity: 70 })
    .play(20, figure(chop, [one, four, five]), { velocity: 72 })
    .play(23, '1+3+5 . . . . . . .', { velocity: 68 });
  marimba
    .play(2, figure(skip, [five, one]), { velocity: 62 })
    .play(4, figure(skip, round), { velocity: 70 })
    .play(8, figure(skip, other), { velocity: 72 })
    .play(16, figure('a? c . d a? c . d', other), { velocity: 62 })
    .play(20, figure(skip, [one, four, five]), { velocity: 72 })
    .play(23, '8 . . . . . . .', { velocity: 70 });
  steel
    .play(8, figure('. . . . . . d? e | d . . . . . . .', other), { velocity: 62 })
    .play(12, figure(call, round), { velocity: 72 })
    .play(20, figure(call, [one, four, five]), { velocity: 70 });
  bass
    .play(2, low(5), { velocity: 78 })
    .play(3, low(1), { velocity: 78 })
    .play(4, roots, { velocity: 82 })
    .play(8, otherRoots, { velocity: 84 })
    .play(12, roots, { velocity: 84 })
    .play(16, otherRoots, { velocity: 78 })
    .play(20, [1, 4, 5].map(low).join(' | '), { velocity: 84 })
    .play(23, '1 . . . . . . .', { velocity: 80 });
  hands
    .play(0, 't? . r . t? . r t?', { velocity: 62, times: 4 })
    .play(4, beat, { velocity: 70, times: 6 })
    .play(16, '. . c . . . c . | . . c . . c c .', { velocity: 62, times: 2 })
    .play(20, beat, { velocity: 72 })
    .play(22, 'D . r t b t b b', { velocity: 74 })
    .play(23, 'D . r? . t? . b t', { velocity: 70 });
  return s;
}
