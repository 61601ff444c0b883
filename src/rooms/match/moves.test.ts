/*
 * Checks planMove against a table of game states and moves. Each row takes a game's base state,
 * changes it, and tells which payload the move must give, or null when it must be refused. It is
 * the turn of 'me' in the base states, so a row shows what else allows or blocks a move. A pending
 * action is tested apart from the table.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { GameState } from '#rules/records/match.ts';
import { planMove } from './moves.ts';

const now = Date.parse('2026-12-01T12:00:00Z');
// Only Date is faked and stands still, so `soon` remains one second ahead however long the run
// takes.
beforeAll(() => vi.useFakeTimers({ now, toFake: ['Date'] }));
afterAll(() => vi.useRealTimers());

const soon = new Date(now + 1000).toISOString();
const players = [
  { id: 'me', userId: '1', avatarUrl: null, side: 'home' },
  { id: 'you', userId: '2', avatarUrl: null, side: 'away' },
];
const onTurn = { status: 'playing', players, currentTurnUserId: 'me', turnStartedAt: null };
const emptyBoard = [0, 1, 2].map(() => [null, null, null]);
const states = {
  tic_tac_toe: { ...onTurn, board: emptyBoard, roundTransitionAt: null, matchTransitionAt: null },
  football: { ...onTurn, phase: 'playing', homeFormationId: null, awayFormationId: null },
  ludo: { ...onTurn, phase: 'rolling' },
  table_arena: onTurn,
  hot_potato: { ...onTurn, bombHolderUserId: 'me' },
};

/**
 * `change` is laid over the game's base state, and `move` holds the arguments that follow the
 * type.
 */
type MoveCase = [
  game: keyof typeof states,
  change: object,
  type: string,
  move: unknown[],
  payload: object | null,
];

const shot = { discNum: 1, dirX: 0, dirY: 1, power: 1 };
/**
 * Turns do not decide everything: while formations are chosen, 'me' may choose although the turn
 * is with 'you', but not once homeFormationId is 'f1'. Before a table_arena turn starts, an item
 * may be used but no shot fired.
 */
const cases: MoveCase[] = [
  ['tic_tac_toe', {}, 'tic_tac_toe:place', [{ row: 1, col: 2 }], { row: 1, col: 2 }],
  ['tic_tac_toe', { roundTransitionAt: soon }, 'tic_tac_toe:place', [{ row: 1, col: 2 }], null],
  ['tic_tac_toe', {}, 'chess:move', [{ from: { row: 0, col: 0 }, to: { row: 1, col: 0 } }], null],
  ['football', {}, 'football:shoot', [shot], shot],
  ['football', { phase: 'choosing_formation' }, 'football:shoot', [shot], null],
  [
    'football',
    { phase: 'choosing_formation', currentTurnUserId: 'you', awayFormationId: 'f1' },
    'football:choose_formation',
    ['f2'],
    { formationId: 'f2' },
  ],
  [
    'football',
    { phase: 'choosing_formation', homeFormationId: 'f1' },
    'football:choose_formation',
    ['f2'],
    null,
  ],
  ['ludo', {}, 'ludo:roll', [], {}],
  ['ludo', {}, 'ludo:move', [2], null],
  ['table_arena', { turnStartedAt: soon }, 'table_arena:use_item', ['knife'], { itemId: 'knife' }],
  ['table_arena', { turnStartedAt: soon }, 'table_arena:shoot', ['you'], null],
  ['hot_potato', {}, 'hot_potato:throw', [], {}],
  ['hot_potato', { bombHolderUserId: 'you' }, 'hot_potato:throw', [], null],
];

describe('a move is sent only when the state allows it', () => {
  it.each(cases)('%s %o %s %o', (game, change, type, move, payload) => {
    // The later spread wins, so a row's bombHolderUserId 'you' replaces the base value 'me'.
    const state: GameState = { game, ...states[game], ...change };
    const plan = planMove(state, { userId: 'me', hasPending: false }, type, ...move);
    // A refused move gives undefined here, which toEqual tells apart from null.
    expect(plan?.payload ?? null).toEqual(payload);
  });

  it('waits for the answer to an earlier ludo roll', () => {
    // The table expects a payload for this same state, so only hasPending can explain the null.
    const state: GameState = { game: 'ludo', ...states.ludo };
    expect(planMove(state, { userId: 'me', hasPending: true }, 'ludo:roll')).toBe(null);
  });
});
