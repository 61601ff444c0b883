/*
 * Checks the Quoridor rules on small hand-made positions: pawn moves, wall placement, paths to the
 * goal rows and the change of turn. Cells, walls and whole states are written as short texts, so
 * that a case fits on one line, and pawn targets are turned back into such texts for comparison.
 * Each test builds its own states, in which "ann" starts from the bottom side and has the turn,
 * while "bob" plays the top side.
 */
import { describe, expect, test } from 'vitest';
import type { BoardCell } from '../boardCell.ts';
import { buildWallGrid, findQuoridorPath, type QuoridorWall } from './paths.ts';
import {
  getLegalPawnMoves,
  getLegalWallPlacements,
  isWallSlotFree,
  keepsPathsOpen,
  predictQuoridorMove,
  predictQuoridorWall,
  type QuoridorState,
  wallKey,
} from './quoridor.ts';

/**
 * Differs from the `turnStartedAt` in `createState`, so that a passed turn is visible in the
 * result.
 */
const now = '2026-01-02T03:04:05.000Z';

/** "h34" is a horizontal wall in row 3, column 4. */
function wall(text: string): QuoridorWall {
  const orientation = text.startsWith('h') ? 'horizontal' : 'vertical';
  return { orientation, row: Number(text.charAt(1)), col: Number(text.charAt(2)) };
}

/**
 * "74" is row 7, column 4; one digit for each is enough on a board of nine by nine.
 */
function cell(text: string): BoardCell {
  return { row: Number(text.charAt(0)), col: Number(text.charAt(1)) };
}

/**
 * Both hands hold 10 walls even when `walls` already has some, so a test that counts walls starts
 * from 10.
 */
function createState(bottom: string, top: string, walls: string[] = []): QuoridorState {
  return {
    game: 'quoridor',
    status: 'playing',
    players: [
      { id: 'ann', userId: '1', avatarUrl: null, side: 'bottom', position: cell(bottom), wallsRemaining: 10 },
      { id: 'bob', userId: '2', avatarUrl: null, side: 'top', position: cell(top), wallsRemaining: 10 },
    ],
    walls: walls.map(wall),
    currentTurnUserId: 'ann',
    turnStartedAt: '2026-01-01T00:00:00.000Z',
    turnDurationSeconds: 35,
    lastMove: null,
    matchWinnerUserId: null,
    endedBy: null,
    score: {},
  };
}

/**
 * The order of the result matters, because `toEqual` compares arrays by position: up, down, left,
 * right, with a jump or side steps in the place of the direction that meets the opponent.
 */
const targets = (state: QuoridorState, userId = 'ann') =>
  getLegalPawnMoves(state, userId).map(({ row, col }) => `${row}${col}`);

describe('pawn moves of the pawn on 44', () => {
  // Each row has a name, the opponent's cell, the walls and the expected targets. With the
  // opponent on 34, "h24" blocks the jump to 24, which leaves 33 and 35; "v23" also covers row 3
  // between columns 3 and 4, so only 35 remains.
  test.each([
    ['open board', '04', [], ['34', '54', '43', '45']],
    ['opponent in front: jump', '34', [], ['24', '54', '43', '45']],
    ['wall behind the opponent: past it', '34', ['h24'], ['33', '35', '54', '43', '45']],
    ['wall behind and beside the opponent', '34', ['h24', 'v23'], ['35', '54', '43', '45']],
    ['wall between the pawns', '34', ['h33'], ['54', '43', '45']],
    ['opponent beside, wall behind it', '45', ['v35'], ['34', '54', '43', '35', '55']],
    ['vertical wall on the left, covering row 4 from above', '04', ['v33'], ['34', '54', '45']],
  ])('%s', (_name, opponent, walls, expected) => {
    expect(targets(createState('44', opponent, walls))).toEqual(expected);
  });

  test('an opponent on the edge is passed, not jumped', () => {
    // The jump from 04 would land in row -1, off the board, so the side steps 03 and 05 replace
    // it.
    expect(targets(createState('14', '04'))).toEqual(['03', '05', '24', '13', '15']);
  });

  test('nobody moves in a finished match, nor who does not play', () => {
    expect(targets({ ...createState('44', '04'), status: 'finished' })).toEqual([]);
    expect(targets(createState('44', '04'), 'eve')).toEqual([]);
  });
});

describe('walls', () => {
  // "h34" covers columns 4 and 5. "h33" and "h35" share one of them, and "v34" crosses it at the
  // same slot; "h32" and "h36" only touch its ends.
  test.each([
    ['h33', false],
    ['h34', false],
    ['h35', false],
    ['v34', false],
    ['h32', true],
    ['h36', true],
    ['v35', true],
    ['v24', true],
    ['h44', true],
  ])('beside a horizontal wall on 34, %s is free: %s', (text, expected) => {
    expect(isWallSlotFree(createState('84', '04', ['h34']), wall(text))).toBe(expected);
  });

  // Slots end at 7 although rows end at 8, and a fraction is no slot either.
  test.each([
    [{ orientation: 'horizontal', row: 8, col: 0 }],
    [{ orientation: 'vertical', row: 0, col: -1 }],
    [{ orientation: 'vertical', row: 1.5, col: 0 }],
  ] as const)('never free: %o', (outside) => {
    expect(isWallSlotFree(createState('84', '04'), outside)).toBe(false);
  });

  test('the last gap of a closed row stays open, also for the player who places the wall', () => {
    // The four walls close columns 0 to 7 below row 4, so the only way through is between 48 and
    // 58.
    const fence = createState('84', '04', ['h40', 'h42', 'h44', 'h46']);
    expect(keepsPathsOpen(fence, wall('v37'))).toBe(true);
    expect(keepsPathsOpen(fence, wall('h57'))).toBe(true);
    // "v47" separates 58 from 57. With "h57" below it as well, 58 would lead only back to 48, and
    // neither player could get through.
    const almostClosed = createState('84', '04', ['h40', 'h42', 'h44', 'h46', 'v47']);
    expect(keepsPathsOpen(almostClosed, wall('h57'))).toBe(false);
    // The slot itself is free, so the null comes from the path check alone.
    expect(predictQuoridorWall(almostClosed, 'ann', wall('h57'), now)).toBeNull();
    const offered = getLegalWallPlacements(almostClosed, 'ann').map(wallKey);
    expect(offered).toContain('horizontal:5:5');
    expect(offered).not.toContain('horizontal:5:7');
  });

  test('an opponent in the only gap does not close it', () => {
    // Bob stands on 48, which Ann has to cross; the path search ignores pawns, so this does not
    // count as closed.
    const gap = createState('84', '48', ['h40', 'h42', 'h44', 'h46']);
    expect(keepsPathsOpen(gap, wall('h00'))).toBe(true);
  });

  test('an empty board has 128 placements, an empty hand none', () => {
    const state = createState('84', '04');
    // 8 rows × 8 columns × 2 orientations; no single wall can cut off a player here.
    expect(getLegalWallPlacements(state, 'ann')).toHaveLength(128);
    const spent = { ...state, players: state.players.map((player) => ({ ...player, wallsRemaining: 0 })) };
    expect(getLegalWallPlacements(spent, 'ann')).toEqual([]);
    expect(predictQuoridorWall(spent, 'ann', wall('h00'), now)).toBeNull();
  });

  test('the shortest way leads round a fence', () => {
    const walls = buildWallGrid(['h70', 'h72', 'h74', 'h76'].map(wall));
    const path = findQuoridorPath(cell('84'), 'bottom', walls);
    expect(path).toHaveLength(12);
    // Four steps to the right reach the gap in column 8, then eight steps up reach row 0: 12 in
    // all.
    expect(path?.slice(0, 5).map(({ row, col }) => `${row}${col}`)).toEqual(['85', '86', '87', '88', '78']);
    expect(path?.at(-1)?.row).toBe(0);
  });
});

describe('turns', () => {
  test('a move passes the turn and leaves the given state alone', () => {
    const state = createState('84', '04');
    // A deep copy, because a comparison with `state` itself could not reveal a change made in
    // place.
    const before = structuredClone(state);
    const next = predictQuoridorMove(state, 'ann', cell('74'), now);
    expect(next).toMatchObject({
      currentTurnUserId: 'bob',
      turnStartedAt: now,
      lastMove: { type: 'move', userId: 'ann', from: cell('84'), to: cell('74') },
    });
    expect(next?.players[0]?.position).toEqual(cell('74'));
    expect(state).toEqual(before);
  });

  test('reaching the goal row ends the match', () => {
    expect(predictQuoridorMove(createState('13', '84'), 'ann', cell('03'), now)).toMatchObject({
      status: 'finished',
      endedBy: 'goal',
      matchWinnerUserId: 'ann',
      currentTurnUserId: null,
      score: { ann: 1 },
    });
  });

  test('a wall costs one and passes the turn', () => {
    const next = predictQuoridorWall(createState('84', '04', ['h00']), 'ann', wall('v44'), now);
    expect(next).toMatchObject({ currentTurnUserId: 'bob', walls: [wall('h00'), wall('v44')] });
    expect(next?.players.map((player) => player.wallsRemaining)).toEqual([9, 10]);
  });

  test('nothing happens out of turn or to an illegal cell', () => {
    const state = createState('84', '04');
    // 14 would be a legal cell for Bob's pawn, so only the turn forbids it.
    expect(predictQuoridorMove(state, 'bob', cell('14'), now)).toBeNull();
    expect(predictQuoridorWall(state, 'bob', wall('h00'), now)).toBeNull();
    // 64 is two steps away, with no opponent between to jump over.
    expect(predictQuoridorMove(state, 'ann', cell('64'), now)).toBeNull();
  });
});
