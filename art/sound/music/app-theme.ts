/**
 * Music outside matches: calm and playful, 6/8, Mahur on C with a section in Shur on G. Small interlocking figures
 * without a lead.
 */
import { mode } from '../synth/modes.ts';
import { figure, Score } from '../synth/score.ts';

const shur = mode('shur', 'G3');

// Chords in close position, so that the figures have small steps between them.
const C = [1, 3, 5, 8, 10],
  F = [1, 4, 6, 8, 11],
  G = [2, 5, 7, 9, 12],
  Am = [1, 3, 6, 8, 10],
  Dm = [2, 4, 6, 9, 11];
const home = [C, F, C, G],
  away = [Am, F, G, C];
const bass = {
  home: '1 . . 5, . 1? | 4 . . 1 . . | 1 . . 5, . 6,? | 5, . . 2 . .',
  away: '6, . . 3 . . | 4, . . 1 . . | 5, . . 2 . 5,? | 1 . . 5, . .',
};

export function appTheme(): Score {
  const s = new Score({ name: 'app-theme', bar: 1.75, bars: 40, mode: mode('mahur', 'C4'), breath: 0.25 });

  const santur = s.track('santur', {
    voice: { program: 15 },
    ring: 1.6,
    level: 0,
    pan: 0.28,
    room: -13,
    eq: [
      ['hp', 180, 0.7],
      ['high', 5000, 0.7, -3],
    ],
    human: 6,
  });
  const setar = s.track('setar', {
    voice: { program: 25, bank: 16 },
    ring: 0.5,
    level: -4,
    pan: -0.4,
    room: -12,
    eq: [
      ['hp', 260, 0.7],
      ['peak', 1900, 1, 2],
    ],
    echo: { seconds: 0.4375, level: 0.22 },
    human: 7,
  });
  const oud = s.track('oud', {
    voice: { program: 24 },
    ring: 0.35,
    transpose: -12,
    level: -3,
    pan: -0.05,
    room: -18,
    eq: [
      ['peak', 600, 0.7, 6],
      ['lp', 4200, 0.7],
    ],
    human: 6,
  });
  const kalimba = s.track('kalimba', {
    voice: { program: 108 },
    ring: 0.8,
    transpose: 12,
    level: -5,
    pan: 0.5,
    room: -8,
    echo: { seconds: 0.583, level: 0.3 },
    human: 6,
  });
  const pad = s.track('pad', {
    voice: { program: 89 },
    ring: 0.6,
    level: -13,
    room: -8,
    eq: [
      ['hp', 200, 0.7],
      ['lp', 2400, 0.7],
    ],
    human: 0,
  });
  const tombak = s.drums(
    'tombak',
    { D: 'tom', b: 'bak', t: 'tip', s: 'snap' },
    { level: -5, pan: 0.08, room: -16, eq: [['high', 320, 0.7, 5]], human: 5 },
  );
  const daf = s.drums(
    'daf',
    { O: 'daf', e: 'dafEdge', r: 'shake' },
    { level: -11, pan: -0.25, room: -12, human: 6 },
  );

  const beat = 'D . t b? . t? | D . t? b . t | D? . t b? . t? | D . t? b t? t';
  const lace =
    'D . . t . t? b . . t? . . | D . t? t . . b . . t . t? | D . . t . t? b . . t? . . | D . t? t? . t b . t? b . t?';

  // Opening: santur and oud with a quiet tombak.
  santur.play(0, figure('a? . c d . c? | b? . c d . b? | a? . c e? . c | b? . c d c? b?', home), {
    velocity: 66,
  });
  santur.play(4, figure('a? . c d . c? | b? . d c . b? | b? . c e? . c | a . . c? . .', away), {
    velocity: 68,
  });
  oud.play(0, bass.home, { velocity: 74 }).play(4, bass.away, { velocity: 74 });
  tombak.play(2, 'D? . . t? . . | D? . . t? . t?').play(4, beat, { velocity: 62 });
  kalimba.play(3, '. . . . 9 12? | . . . . . .', { velocity: 62 }).play(7, '. . 8 . 5? 8', { velocity: 58 });

  // The setar plays between the beats.
  santur.play(8, figure('a . c d . c? | b . c d c? b? | a . c e . c? | b? c d? c . b?', home), {
    velocity: 72,
  });
  santur.play(12, figure('a . c d . c? | b . d c . b? | b c? e c? . b | d . c? a . .', away), {
    velocity: 72,
  });
  setar.play(8, figure('. c? d . . c? | . c? d . d? c? | . c? d^ . . c? | . d? c . b? .', home), {
    velocity: 62,
  });
  setar.play(12, figure('. c? d . . c? | . d? c . c? b? | . c? d^ . . c? | d? c? b? a? . .', away), {
    velocity: 62,
  });
  oud.play(8, bass.home, { velocity: 80 }).play(12, bass.away, { velocity: 80 });
  tombak.play(8, lace, { velocity: 70, times: 2 });
  daf.play(8, 'O? . . . . r? | . . . r . .', { velocity: 60, times: 4 });
  kalimba.play(11, '. . . . 7 9?', { velocity: 58 }).play(15, '. . . 8? 10 12?', { velocity: 60 });

  // Shur on G: the same figures with the koron; open fifths below, no thirds.
  const m = { mode: shur };
  santur.play(16, "1' . 3' 2'^ . 1' | 1' . 5 1' . . | 4' . 3' 2'^ . 3' | 1' . 5? 1' . 5?", {
    velocity: 72,
    ...m,
  });
  santur.play(20, "1' 2'? 3' 4'^ . 3' | 2' . 3'? 1' . . | 7 . 1' 2'^ . 1' | 1' . 5? 1'? . .", {
    velocity: 70,
    ...m,
  });
  setar.play(16, "1+5 . . . 5? 1'? | . . 5? 1' . 5? | 1+4 . . . 4? 1'? | . . 5? 1' . 5?", {
    velocity: 60,
    times: 2,
    ...m,
  });
  oud.play(16, '1 . . 5, . 1? | 1 . . 5, . . | 4, . . 1 . . | 1 . . 5, . 7,?', {
    velocity: 82,
    times: 2,
    ...m,
  });
  tombak.play(16, lace, { velocity: 74, times: 2 });
  daf.play(16, 'O . . e? . r? | . . r? e? . .', { velocity: 66, times: 4 });

  // Break: single kalimba notes over long notes, and a soft santur roll that swells and fades.
  kalimba.play(24, figure('d . b? . c . | c . . b? . d? | d . b? . c . | . . d? c . .', [F, C, F, C]), {
    velocity: 66,
  });
  kalimba.play(28, figure('d . b? . c . | c . . b? . d? | c . d? . b . | c . . . . .', [Dm, F, G, G]), {
    velocity: 66,
  });
  santur.play(
    26,
    "1'% _ _ _ _ _ | 5? . . . . . | . . . . . . | 6% _ _ _ _ _ | 5% _ _ _ _ _ | 7? . 9? . . .",
    { velocity: 46 },
  );
  setar.play(
    24,
    '4+8 . . . . . | 3+8 . . . . . | 4+8 . . . . . | 3+8 . . . 5? 8? | 4+9 . . . . . | 4+8 . . . . . | 5+9 . . . . . | 5+7? . . 9? . .',
    { velocity: 56 },
  );
  oud.play(
    24,
    '4, . . . . . | 1 . . . . . | 4, . . . . . | 1 . . 5, . . | 2 . . . . . | 4, . . . . . | 5, . . . . . | 5, . 6,? 7, . .',
    { velocity: 78 },
  );
  tombak
    .play(24, '. . . . . . | . . . t? . t? | . . . . . . | t? . . t? . t?')
    .play(28, beat, { velocity: 58 });

  // All instruments, then the figures thin out until only the strings are left.
  santur.play(32, figure('a . c d . c? | b . c d c? b? | a . c e . c? | b? c d? c . b?', [C, F, C, G]), {
    velocity: 74,
  });
  santur.play(36, figure('a . c d . c? | b? . c? d . . | a? . c? d . c? | a+b+d? . . . . .', [Am, F, G, C]), {
    velocity: 66,
  });
  setar.play(32, figure('. c? d . . c? | . c? d . d? c? | . c? d^ . . c? | . d? c . b? .', home), {
    velocity: 64,
  });
  setar.play(36, figure('. c? d . . c? | . . c? . . .', [Am, F]), { velocity: 54 });
  kalimba.play(
    32,
    '. . . . 8 10? | . . 8? . . . | . . . . 10 12? | . . 9? . . . | . . . . 8? . | . . . . . . | . . . . 9? . | . 12? . . . .',
    { velocity: 60 },
  );
  oud
    .play(32, bass.home, { velocity: 82 })
    .play(36, '6, . . 3 . . | 4, . . 1 . . | 5, . . 2 . 7,? | 1 . . . . .', { velocity: 74 });
  tombak
    .play(32, lace, { velocity: 72 })
    .play(36, 'D . t b? . t? | D? . . t? . t? | D? . . t? . . | D? . . . . .', { velocity: 56 });
  daf.play(32, 'O . . e? . r? | . . r? . . .', { velocity: 62, times: 2 });

  pad.play(0, '1+5 _ _ _ | _ _ _ _ | 1+5 _ _ _ | 2+5 _ _ _ | 1+6 _ _ _ | 1+4 _ _ _ | 2+5 _ _ _ | 1+5 _ _ _', {
    velocity: 60,
  });
  pad.play(8, '1+5 _ | 1+4 _ | 1+5 _ | 2+5 _ | 1+6 _ | 1+4 _ | 2+5 _ | 1+5 _', { velocity: 64 });
  pad.play(16, '1+5 _ | _ _ | 1+4 _ | 1+5 _', { velocity: 64, times: 2, ...m });
  pad.play(24, '1+4 _ | 1+5 _ | 1+4 _ | 1+5 _ | 2+6 _ | 1+4 _ | 2+5 _ | _ _', { velocity: 70 });
  pad.play(32, '1+5 _ | 1+4 _ | 1+5 _ | 2+5 _ | 1+6 _ | 1+4 _ | 2+5 _ | 1+5 _', { velocity: 62 });
  return s;
}
