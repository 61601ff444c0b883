/** For the revolver game: one long dark tone that changes slowly, with creaks. */
import { mode } from '../synth/modes.ts';
import { Score } from '../synth/score.ts';

export function darkRoom(): Score {
  const s = new Score({
    name: 'dark-room',
    bar: 4,
    bars: 13,
    mode: mode('homayoun', 'C4'),
    breath: 0.25,
    lufs: -17,
  });

  const air = s.track('air', {
    voice: { program: 89 },
    ring: 1.4,
    level: -2,
    room: -6,
    eq: [
      ['hp', 130, 0.7],
      ['lp', 1900, 0.7],
    ],
    human: 0,
  });
  const strings = s.track('strings', {
    voice: { program: 44 },
    ring: 0.8,
    level: -6,
    pan: -0.3,
    room: -5,
    eq: [['lp', 2600, 0.7]],
    human: 0,
  });
  const bowed = s.track('bowed', {
    voice: { program: 92 },
    ring: 1,
    transpose: 12,
    level: -11,
    pan: 0.35,
    room: -4,
    human: 0,
  });
  const santur = s.track('santur', {
    voice: { program: 15 },
    ring: 2.5,
    level: -6,
    pan: 0.25,
    room: -3,
    eq: [
      ['hp', 240, 0.7],
      ['high', 3800, 0.7, -5],
    ],
    echo: { seconds: 0.75, level: 0.35 },
    human: 10,
  });
  const low = s.track('low', {
    voice: { program: 43 },
    ring: 0.8,
    transpose: -12,
    level: -8,
    drive: 3,
    room: -10,
    eq: [
      ['peak', 500, 0.8, 4],
      ['hp', 50, 0.7],
    ],
    human: 0,
  });
  const heart = s.drums('heart', { O: 'daf', r: 'shake', t: 'tip' }, { level: -10, room: -5 });

  air.play(0, '1+5 _ | _ _ | 1+4 _ | _ _ | 1+5 _ | 2+5 _ | 1+5 _ | _ _ | 1+6 _ | _ _ | 1+4 _ | 1+5 _ | _ _', {
    velocity: 64,
  });
  low.play(0, '1 _ | _ . | 4, _ | _ . | 1 _ | 5, _ | 1 _ | _ . | 6, _ | _ . | 4, _ | 1 _ | _ _', {
    velocity: 70,
  });
  strings.play(2, '1+4 _ | _ _ | . . | 2+5 _ | 1+5 _ | . . | 1+6 _ | _ _ | 1+4 _', { velocity: 52 });
  bowed.play(4, '5 _ | . . | . . | 8 _ | 6 _ | . . | . .', { velocity: 50 });
  santur.play(
    1,
    '. . . . 8? . 9? . | . . . . . . . . | . . 8? . . . . . | . . . . . . . . | . . 9? . 8 . . . | . . . . . . . .',
    { velocity: 54 },
  );
  santur.play(
    7,
    '. . 5? . . . . . | . . . . 8? . 6? . | . . . . . . . . | . . . . 11? . . . | 8 . . . . . . .',
    { velocity: 52 },
  );
  heart.play(0, 'O? . O? . . . . . . . . . . . . .', { velocity: 62, times: 12 });
  return s;
}
