/*
 * Checks the helpers behind the drawing: which wall ends join, which slot a dropped wall takes,
 * and what a new state changes against the displayed one. The states of the last group come from
 * the real prediction functions, one built on another.
 */
import { describe, expect, it, test } from 'vitest';
import type { QuoridorWall } from '#rules/quoridor/paths.ts';
import {
  predictQuoridorMove,
  predictQuoridorWall,
  type QuoridorState,
  quoridorStartCells,
} from '#rules/quoridor/quoridor.ts';
import { findRefusedWall, getQuoridorChange } from './changes.ts';
import { getWallJoins, toDisplayWall, wallAtBoardPoint } from './geometry.ts';

const lying = (row: number, col: number): QuoridorWall => ({ orientation: 'horizontal', row, col });
const standing = (row: number, col: number): QuoridorWall => ({ orientation: 'vertical', row, col });

test.each([
  [lying(4, 2), [lying(4, 0), lying(4, 4)], ['joinLeft', 'joinRight']],
  [lying(4, 0), [lying(4, 2), lying(3, 2), standing(4, 2)], ['joinRight']],
  [standing(2, 3), [standing(4, 3), standing(2, 5)], ['joinBottom']],
  [standing(4, 3), [standing(2, 3), lying(2, 3)], ['joinTop']],
])('%o beside %o has no caps at %o', (wall, others, joined) => {
  // The wall itself is in the list too and must not count as its own neighbour.
  const joins = Object.entries(getWallJoins(wall, [wall, ...others]));
  expect(joins.filter(([, isJoined]) => isJoined).map(([end]) => end)).toEqual(joined);
});

test('a wall let go near the edge takes the nearest place', () => {
  // y = 9 rounds to 9, less 1 is 8, and is clamped to 7, the last slot; x = 0 gives -1 and is
  // raised to 0.
  expect(wallAtBoardPoint(0, 9, 'horizontal')).toEqual(lying(7, 0));
  // x = 4.4 rounds to 4 and gives column 3; y = 2.6 rounds to 3 and gives row 2.
  expect(wallAtBoardPoint(4.4, 2.6, 'vertical')).toEqual(standing(2, 3));
  expect(toDisplayWall(lying(7, 3), 'top')).toEqual(lying(0, 3));
});

describe('change', () => {
  const player = { userId: '', avatarUrl: null, wallsRemaining: 10 };
  const start: QuoridorState = {
    game: 'quoridor',
    status: 'playing',
    players: [
      { ...player, id: 'ann', side: 'bottom', position: quoridorStartCells.bottom },
      { ...player, id: 'bob', side: 'top', position: quoridorStartCells.top },
    ],
    walls: [],
    lastMove: null,
    endedBy: null,
    score: {},
    currentTurnUserId: 'ann',
    turnStartedAt: '',
    turnDurationSeconds: 35,
    matchWinnerUserId: null,
  };
  // Stops at once when a fixture move is refused, and narrows the type for the steps below.
  const legal = (state: QuoridorState | null) => {
    if (!state) throw new Error('The move is illegal');
    return state;
  };
  const stepped = legal(predictQuoridorMove(start, 'ann', { row: 7, col: 4 }, ''));
  const walled = legal(predictQuoridorWall(stepped, 'bob', lying(3, 3), ''));
  const steppedAgain = legal(predictQuoridorMove(walled, 'ann', { row: 6, col: 4 }, ''));
  // Branches from walled, like steppedAgain, so the last case can swap one answer to the same
  // position for the other.
  const walledAgain = legal(predictQuoridorWall(walled, 'ann', standing(5, 5), ''));

  // After a refused step the last move is the older wall again. The displayed state already holds
  // it, so the change is null.
  it.each([
    ['a step', start, stepped, 'step', null],
    ['a wall', stepped, walled, 'wall', null],
    ['a confirmed step', steppedAgain, { ...steppedAgain, turnStartedAt: 'later' }, null, null],
    ['a refused step after a wall', steppedAgain, walled, null, null],
    ['a refused wall after a wall', walledAgain, walled, null, standing(5, 5)],
    ['another step instead of the refused wall', walledAgain, steppedAgain, 'step', standing(5, 5)],
  ])('of %s', (_, before, after, change, refused) => {
    expect(getQuoridorChange(before, after)).toBe(change);
    expect(findRefusedWall(before, after)).toEqual(refused);
  });
});
