/** For billiards, a late-night lounge: electric piano, vibraphone, a walking bass and brushes. */
import { mode } from '../synth/modes.ts';
import { figure, Score } from '../synth/score.ts';

// Chords without their root, which the bass plays.
const Dm = [4, 6, 8, 10, 13],
  G = [4, 6, 7, 10, 12],
  C = [3, 5, 7, 9, 12],
  Am = [3, 5, 8, 9, 12],
  F = [3, 5, 6, 8, 10],
  Em = [5, 7, 9, 10, 14];
const turn = [Dm, G, C, Am],
  bridge = [F, Em, Dm, G];

export function billiardLounge(): Score {
  const s = new Score({
    name: 'billiard-lounge',
    bar: 2.5,
    bars: 24,
    mode: mode('major', 'C4'),
    breath: 0.25,
    lufs: -19,
  });

  const piano = s.track('piano', {
    voice: { program: 4 },
    ring: 0.15,
    level: -1,
    pan: -0.25,
    room: -13,
    eq: [['hp', 150, 0.7]],
    human: 7,
  });
  const vibes = s.track('vibes', {
    voice: { program: 11 },
    ring: 0.5,
    level: -3,
    pan: 0.35,
    room: -10,
    human: 8,
  });
  const bass = s.track('bass', {
    voice: { program: 32 },
    ring: 0.04,
    transpose: -24,
    level: -3,
    room: -20,
    drive: 6,
    eq: [
      ['peak', 650, 0.6, 10],
      ['hp', 45, 0.7],
    ],
    human: 5,
  });
  const brushes = s.track('brushes', {
    voice: { program: 40, bank: 128 },
    level: -10,
    pan: 0.1,
    room: -14,
    human: 5,
  });

  // Twelve steps to the bar, three for each of the four beats, which gives the swing.
  const comp = '. . . . . a+b+c . . . . . . | a+b+d _ . . . . . . a+b+c? . . .';
  const walk =
    '2 . . 4 . . 6 . . 6 . 5? | 5 . . 7 . . 9 . . 7 . . | 1 . . 3 . . 5 . . 7 . . | 6 . . 5 . . 3 . . 1 . 1?';
  const walkBridge =
    '4 . . 6 . . 8 . . 4 . . | 3 . . 5 . . 7 . . 3 . . | 2 . . 4 . . 6 . . 4 . . | 5 . . 7 . . 9 . . 7 . 5?';
  const swing = 'Eb3 . . Eb3+G#2 . Eb3? Eb3 . . Eb3+G#2 . Eb3?',
    stir = 'E2 . . D2? . . E2 . . D2? . D2?';

  piano
    .play(0, figure('a+b+c _ _ _ _ _ . . . . . .', turn), { velocity: 56 })
    .play(4, figure(comp, turn), { velocity: 62 })
    .play(8, figure(comp, turn), { velocity: 64 });
  piano
    .play(12, figure('a+b+c _ _ _ _ _ . . . . . b+d?', bridge), { velocity: 60 })
    .play(16, figure(comp, turn), { velocity: 64 })
    .play(20, figure('a+b+c _ _ _ _ _ . . . . . .', [Dm, G, C, C]), { velocity: 54 });

  vibes.play(4, figure('. . . . . . c . d? e . . | . . . d . . . . . . . .', turn), { velocity: 58 });
  vibes.play(8, figure('e . d c . . . . b? c . . | . . . . . . d . . c . b?', turn), { velocity: 62 });
  vibes.play(12, figure('d . . . . . c . . . . . | . . . e . d? c . . . . .', bridge), { velocity: 58 });
  vibes
    .play(16, figure('. . . e . d c . . . . d? | c . . . . . . . . . . .', turn), { velocity: 62 })
    .play(
      20,
      figure(
        '. . . . . . c . d? e . . | d . . . . . . . . . . . | c . d? e . . . . . . . . | c . . . . . . . . . . .',
        [Dm, G, C, C],
      ),
      { velocity: 52 },
    );

  bass.play(
    0,
    '2 _ _ _ _ _ . . . . . 2? | 5 _ _ _ _ _ . . . . . . | 1 _ _ _ _ _ . . . . . 1? | 6 _ _ _ _ _ . . . . . .',
    { velocity: 72 },
  );
  bass
    .play(4, walk, { velocity: 76, times: 2 })
    .play(12, walkBridge, { velocity: 76 })
    .play(16, walk, { velocity: 78 })
    .play(
      20,
      '2 . . 4 . . 6 . . 4 . . | 5 . . 7 . . 9 . . 7 . . | 1 _ _ _ _ _ 5 . . . . . | 1 _ _ _ _ _ 3? . . 1 . 1?',
      { velocity: 70 },
    );
  brushes
    .play(0, stir, { velocity: 50, times: 4 })
    .play(4, swing, { velocity: 62, times: 8 })
    .play(12, stir, { velocity: 58, times: 4 })
    .play(16, swing, { velocity: 62, times: 6 })
    .play(22, stir, { velocity: 50, times: 2 });
  return s;
}
