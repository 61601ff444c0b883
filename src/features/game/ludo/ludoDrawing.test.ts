/*
 * Checks the board's geometry and the plan of a move's animation against literal coordinates and
 * times, without rendering anything. The first tests cover rotation, track, home column, yard and
 * timer arc. The group at the end builds the state after a move with stateAfter, then passes it
 * through planLudoWalk and getLudoMotion. Its expected times hold only while a hop lasts 130 ms.
 */
import { describe, expect, test } from 'vitest';
import type { LudoState } from '#rules/ludo/ludo.ts';
import {
  getLudoBoardQuarterTurns,
  getLudoStepPath,
  getLudoTokenPosition,
  ludoTrackPoints,
  rotateLudoCorner,
  timerArcPath,
} from './geometry.ts';
import { getLudoMotion, planLudoWalk } from './walk.ts';

/**
 * Adding 0 turns -0 into 0. Rotation negates zero coordinates, and toEqual treats the two zeros as
 * different.
 */
const rounded = ({ x, y }: { x: number; y: number }) => [Math.round(x) + 0, Math.round(y) + 0];

test('every viewer sees the own colour at the bottom left', () => {
  for (const color of [0, 1, 2, 3]) {
    // Colour 1, for example, gets (3 - 1 + 4) % 4 = 2 quarter turns, and corner (1 + 2) % 4 = 3.
    expect(rotateLudoCorner(color, getLudoBoardQuarterTurns(color))).toBe(3);
  }
  expect(rotateLudoCorner(0, getLudoBoardQuarterTurns(null))).toBe(0);
});

test('tokens walk over the squares of the picture', () => {
  // A quarter of the track has ten points, so square 21 is the second point of the third quarter:
  // (48, -257) turned twice is (-48, 257).
  expect([0, 10, 21, 31].map((square) => rounded(ludoTrackPoints[square]!))).toEqual([
    [0, -257],
    [257, 0],
    [-48, 257],
    [-257, -48],
  ]);
  // Progress 39 is the last square of the track and 40 the first of the home column; 43 lies three
  // steps of 43 further in, at 214 - 129 = 85.
  expect([0, 39, 40, 43].map((progress) => rounded(getLudoTokenPosition(3, 0, progress)))).toEqual([
    [-48, 257],
    [0, 257],
    [0, 214],
    [0, 85],
  ]);
  expect([0, 1, 2, 3].map((index) => rounded(getLudoTokenPosition(3, index, -1)))).toEqual([
    [-213, 127],
    [-169, 137],
    [-137, 169],
    [-127, 213],
  ]);
  expect(getLudoStepPath(3, 0, -1, 0).map(rounded)).toEqual([[-48, 257]]);
  // The start, 38, is left out of the path, so three points remain for 39, 40 and 41.
  expect(getLudoStepPath(3, 0, 38, 41).map(rounded)).toEqual([
    [0, 257],
    [0, 214],
    [0, 171],
  ]);
});

test('the clock runs round the yard and stays closed when it is full', () => {
  const arcs = [0, 0.5, 0.75, 1].map((fraction) => timerArcPath({ x: 0, y: 0 }, 10, fraction));
  // The first seven parts are the start point, the radii and the axis rotation. What remains is
  // the large-arc flag, the sweep flag and the end point; an empty path leaves nothing.
  const ends = arcs.map((arc) =>
    arc
      .split(' ')
      .slice(7)
      .map((text) => Math.round(Number(text)) + 0),
  );
  expect(ends).toEqual([[], [0, 1, 0, 10], [1, 1, -10, 0], [1, 1, 0, -10]]);
});

describe('a move', () => {
  const token = (index: number, progress: number) => ({ index, progress });
  const player = { userId: '', avatarUrl: null };
  const stateAfter = (
    from: number,
    to: number,
    isCapture: boolean,
    winner: string | null = null,
  ): LudoState => ({
    game: 'ludo',
    status: winner ? 'finished' : 'playing',
    phase: 'rolling',
    players: [
      { ...player, id: 'sara', colorIndex: 0, tokens: [token(0, to)] },
      { ...player, id: 'reza', colorIndex: 2, tokens: [token(0, -1)] },
    ],
    diceValue: null,
    lastRoll: null,
    rollSequence: 1,
    lastMove: {
      at: 'now',
      userId: 'sara',
      tokenIndex: 0,
      from,
      to,
      captured: isCapture ? [{ userId: 'reza', tokenIndex: 0 }] : [],
    },
    currentTurnUserId: null,
    turnStartedAt: null,
    turnDurationSeconds: 20,
    matchWinnerUserId: winner,
  });

  // The winning move expects no 'home' sound. A capture sounds two hops before the arrival, at (5
  // - 2) * 130 = 390 ms, but never before the first hop is over, hence 130 ms for a path of one
  // square.
  test.each<[string, LudoState, sounds: (string | number)[][]]>([
    ['out of the yard', stateAfter(-1, 0, false), [[0, 'entry']]],
    [
      'home',
      stateAfter(39, 41, false),
      [
        [0, 'step'],
        [130, 'step'],
        [260, 'home'],
      ],
    ],
    ['home and won', stateAfter(40, 41, false, 'sara'), [[0, 'step']]],
    [
      'with a capture',
      stateAfter(5, 10, true),
      [
        [0, 'step'],
        [130, 'step'],
        [260, 'step'],
        [390, 'step'],
        [390, 'capture'],
        [520, 'step'],
      ],
    ],
    [
      'a capture on the first square',
      stateAfter(-1, 0, true),
      [
        [0, 'entry'],
        [130, 'capture'],
      ],
    ],
  ])('%s sounds', (_way, state, sounds) => {
    const moments = planLudoWalk(state, 0);
    expect(moments.flatMap(({ atMs, sound }) => (sound ? [[atMs, sound]] : []))).toEqual(sounds);
    // The last moment has to release the board to the state's positions, or the tokens would stay
    // in the animation.
    expect(moments.at(-1)?.walk).toBeNull();
  });

  test('the captured token waits on its square and flies home while the other comes', () => {
    const moments = planLudoWalk(stateAfter(5, 10, true), 0);
    const kinds = (key: string) => moments.map(({ walk }) => getLudoMotion(walk, key).kind);
    expect(kinds('sara:0')).toEqual(['step', 'step', 'step', 'step', 'step', 'step', 'glide', 'glide']);
    // The fourth hop and the start of the flight both fall at 390 ms, so 'capture' begins at the
    // fourth moment. The seventh is the mover's arrival at 650 ms, with the flight still under
    // way.
    expect(kinds('reza:0')).toEqual([
      'hold',
      'hold',
      'hold',
      'capture',
      'capture',
      'capture',
      'capture',
      'glide',
    ]);
    expect(getLudoMotion(moments[0]?.walk ?? null, 'reza:0').point).toEqual(getLudoTokenPosition(0, 0, 10));
  });
});
