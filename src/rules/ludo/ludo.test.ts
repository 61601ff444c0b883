/*
 * Checks which moves a die allows, what they capture and how progress maps to squares of the
 * shared loop. Positions are built from progress values per colour, and the moves are always asked
 * for colour 0.
 */
import { describe, expect, test } from 'vitest';
import { getLudoMoves, getLudoSeats, type LudoPosition, ludoEntrySquare, ludoTrackSquare } from './ludo.ts';

/**
 * The keys are colours and the values the progress of each token, so `{ 0: [3] }` is one player
 * 'color0' with token 0 at 3.
 */
function createPosition(tokens: Record<number, number[]>): LudoPosition {
  return {
    status: 'playing',
    players: Object.entries(tokens).map(([color, progresses]) => ({
      id: `color${color}`,
      colorIndex: Number(color),
      tokens: progresses.map((progress, index) => ({ index, progress })),
    })),
  };
}

/**
 * Leaves out the captures. `dieValue` is unknown so that invalid values such as '3' can be passed.
 */
const movesOf = (position: LudoPosition, dieValue: unknown) =>
  getLudoMoves(position, 'color0', dieValue).map(({ tokenIndex, from, to }) => [tokenIndex, from, to]);

describe('moves', () => {
  // The last progress is 43, so 41 + 2 fits and 41 + 4 does not. With tokens at 41 and 42, a 2
  // would jump over 42 in the home stretch, which is blocked, whereas 3 to 7 may pass 5 on the
  // track.
  test.each([
    ['5 with all in base', [-1, -1, -1, -1], 5, []],
    [
      '6 with all in base',
      [-1, -1, -1, -1],
      6,
      [
        [0, -1, 0],
        [1, -1, 0],
        [2, -1, 0],
        [3, -1, 0],
      ],
    ],
    ['6 with an own token on the entry square', [0, -1, -1, -1], 6, [[0, 0, 6]]],
    ['exactly to the end', [41, -1, -1, -1], 2, [[0, 41, 43]]],
    ['past the end', [41, -1, -1, -1], 4, []],
    ['own token ahead in the home stretch', [41, 42, -1, -1], 2, []],
    [
      'own token ahead on the track',
      [3, 5, -1, -1],
      4,
      [
        [0, 3, 7],
        [1, 5, 9],
      ],
    ],
    ['a token at the end', [43, -1, -1, -1], 1, []],
  ])('%s', (_name, tokens, dieValue, expected) => {
    expect(movesOf(createPosition({ 0: tokens, 1: [-1, -1, -1, -1] }), dieValue)).toEqual(expected);
  });

  // The token at 3 is free to move with a valid 3, so the empty result for '3' comes from the
  // check of the die.
  test.each([0, 7, 2.5, '3', null])('a die cannot show %s', (dieValue) => {
    expect(movesOf(createPosition({ 0: [3, 9, 12, 15] }), dieValue)).toEqual([]);
  });

  test('a finished match has no moves', () => {
    expect(movesOf({ ...createPosition({ 0: [3] }), status: 'finished' }, 3)).toEqual([]);
  });
});

describe('captures', () => {
  test('every foreign token on the target square goes home', () => {
    // Square 10 of the loop is where colour 0 stands at progress 19, colour 1 at 9 and colour 2 at 39.
    const position = createPosition({ 0: [15, -1], 1: [9, 9], 2: [39, 40] });
    // The order follows the players and then their tokens. Colour 2's token at 40 is in its home
    // stretch, on no track square, and stays.
    expect(getLudoMoves(position, 'color0', 4)).toEqual([
      {
        tokenIndex: 0,
        from: 15,
        to: 19,
        captures: [
          { userId: 'color1', tokenIndex: 0 },
          { userId: 'color1', tokenIndex: 1 },
          { userId: 'color2', tokenIndex: 0 },
        ],
      },
    ]);
  });

  // Progress 42 has no track square. If it wrapped around, (31 + 42) % 40 = 33 would hit colour 3,
  // which stands there at progress 12.
  test('nobody is captured in a home stretch', () => {
    const position = createPosition({ 0: [37], 1: [42], 2: [2], 3: [12] });
    expect(getLudoMoves(position, 'color0', 5)).toEqual([{ tokenIndex: 0, from: 37, to: 42, captures: [] }]);
  });
});

test('each colour walks the whole loop once', () => {
  for (const color of getLudoSeats(4)) {
    const squares = Array.from({ length: 40 }, (_square, progress) => ludoTrackSquare(color, progress));
    expect(new Set(squares).size).toBe(40);
    expect(squares[0]).toBe(ludoEntrySquare(color));
  }
  // Colour 0 starts at 30 and enters one square later; colour 1 wraps around to (10 + 30) % 40 + 1
  // = 1.
  expect([0, 1, 2, 3].map(ludoEntrySquare)).toEqual([31, 1, 11, 21]);
  // Two players get opposite colours, and a count without an entry, such as 9, falls back to all
  // four.
  expect([getLudoSeats(2), getLudoSeats(3), getLudoSeats(9)]).toEqual([
    [0, 2],
    [0, 1, 2],
    [0, 1, 2, 3],
  ]);
});
