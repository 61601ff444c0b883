/*
 * Tests the rules of the bomb game by calling its module directly, with the clock passed in as a
 * number. States come from `begin`, where sara holds the bomb first, and go through throws,
 * explosions, departures and the time limit. The last test also runs whole matches against a bot.
 * All tests but those matches share one random source, so what they expect must hold for any
 * receiver drawn.
 */
import { expect, test } from 'vitest';
import { createRandom } from '#rules/random.ts';
import type { BotDifficulty } from '#rules/records/user.ts';
import { botPauseMs } from '../botPause.ts';
import { plainSeat } from '../plainSeat.ts';
import { botPlayer, playMatch } from '../selfPlay.ts';
import { hotPotato, type State } from './hotPotato.ts';

const startsAt = 5800;
const throwing = { type: 'hot_potato:throw', payload: {} };
const random = createRandom(5);

function create(count: number): State {
  const players = ['sara', 'reza', 'mina', 'omid', 'nima', 'tara'].slice(0, count).map(plainSeat);
  const setup = { players, ownerId: 'sara', settings: {}, random };
  // Overrides the holder that was drawn, so that tests can name sara as the first one.
  return { ...hotPotato.create(setup), firstHolderId: 'sara' };
}

const begin = (count: number) => hotPotato.begin(create(count), startsAt);

/**
 * The payload names no `passSequence`, so the module takes the throw as made on the current state.
 */
const throwAt = (state: State, now: number, userId = state.bombHolderUserId ?? '') =>
  hotPotato.apply(state, userId, throwing, { now, random });

test('a throw moves the bomb and leaves the fuse alone; it does not go straight back', () => {
  let state = begin(3);
  // The last throw comes 2000 ms after the start, well inside the shortest fuse of 12 seconds.
  for (let pass = 1; pass <= 20; pass += 1) {
    const before = state;
    state = throwAt(state, startsAt + 100 * pass);
    expect(state).toMatchObject({ passSequence: pass, turnStartedAt: before.turnStartedAt });
    expect(state.bombHolderUserId).toBe(state.currentTurnUserId);
    expect(state.bombHolderUserId).not.toBe(before.lastTransfer?.fromUserId);
  }
});

test('throws are refused outside the fuse and for others than the holder', () => {
  const state = begin(3);
  const fuseEndsAt = startsAt + state.turnDurationSeconds * 1000;
  expect(() => throwAt(state, startsAt - 1)).toThrow('Match intro is still running');
  // The end has a grace of `throwTravelMs`, so a throw just after it would still count; this one
  // comes 500 ms later.
  expect(() => throwAt(state, fuseEndsAt + 500)).toThrow('Bomb fuse has already expired');
  expect(() => throwAt(state, startsAt, 'reza')).toThrow('You do not hold the bomb');
  const exploded = hotPotato.onDue(state, { now: fuseEndsAt, random });
  // Sara held the bomb when it exploded. The module looks at death before possession, hence this
  // reason and not that she does not hold it.
  expect(() => throwAt(exploded, fuseEndsAt + 4000, 'sara')).toThrow('Holder is not alive');
});

test('a throw that was held up on its way does not count when the bomb has come back', () => {
  const state = begin(2);
  // Made on the first state, so it carries sequence 0. With two players the bomb must go to reza
  // and back, which makes the sequence 2 while sara holds it again.
  const late = { type: 'hot_potato:throw', payload: { passSequence: state.passSequence } };
  const back = throwAt(throwAt(state, startsAt + 100), startsAt + 200);
  expect(back.bombHolderUserId).toBe('sara');
  const moment = { now: startsAt + 300, random };
  expect(() => hotPotato.apply(back, 'sara', late, moment)).toThrow('You do not hold the bomb');
  const timely = { ...late, payload: { passSequence: back.passSequence } };
  expect(hotPotato.apply(back, 'sara', timely, moment).bombHolderUserId).toBe('reza');
});

test('every fuse takes its holder, until one is left; places are those of the explosions', () => {
  let state = begin(6);
  const out: string[] = [];
  // Each round jumps to the moment at which the module wants to be called, so six players give
  // five explosions.
  while (!hotPotato.ending(state)) {
    out.push(state.bombHolderUserId ?? '');
    state = hotPotato.onDue(state, { now: hotPotato.dueAt(state) ?? 0, random });
    expect(state.lastExplosion?.userId).toBe(out.at(-1));
  }
  // The last one out comes first among the losers. `reverse` turns `out` itself around, which does
  // not matter for the count below.
  expect(hotPotato.ending(state)).toEqual({ winners: [state.matchWinnerUserId], losers: out.reverse() });
  expect(new Set(out).size).toBe(5);
});

test('the bomb of a player who leaves goes to another one; nobody explodes', () => {
  const state = hotPotato.leave(begin(3), 'sara', { now: startsAt, random });
  expect(state).toMatchObject({ lastExplosion: null, lastTransfer: null, status: 'playing' });
  expect(['reza', 'mina']).toContain(state.bombHolderUserId);
  // Reza may or may not have the bomb here; mina is the only one left either way.
  const last = hotPotato.leave(state, 'reza', { now: startsAt, random });
  expect(hotPotato.ending(last)).toEqual({ winners: ['mina'], losers: ['reza', 'sara'] });
});

test('who leaves while the match is loading does not get the bomb', () => {
  // The match has not begun, so there is no bomb to hand on, only the role of first holder.
  const left = hotPotato.leave(create(3), 'sara', { now: 0, random });
  expect(left.bombHolderUserId).toBeNull();
  expect(['reza', 'mina']).toContain(hotPotato.begin(left, startsAt).bombHolderUserId);
});

test('at the time limit explosions follow each other until one player is left', () => {
  const ended = hotPotato.onTimeLimit(begin(4), { now: 300_000, random });
  expect(hotPotato.ending(ended)).toMatchObject({ winners: [ended.matchWinnerUserId] });
  expect(hotPotato.ending(ended)?.losers).toHaveLength(3);
});

test('bots hurry when the bomb beeps fast, better ones more; who needs a second keeps a fair chance', () => {
  const state = begin(2);
  const fuseEndsAt = startsAt + state.turnDurationSeconds * 1000;
  // A random source that gives 1 asks for the upper end of the pause.
  const longestPause = (heldSince: number, difficulty: BotDifficulty) =>
    botPauseMs(hotPotato, { ...state, heldSince }, 'sara', difficulty, () => 1);
  expect(longestPause(startsAt, 'hard')).toBe(2500);
  // With 3 seconds left the fuse is below the 5 seconds of panic, so the limits are 1900, 1400 and
  // 1100 ms instead of 2500.
  const [easy, medium, hard] = (['easy', 'medium', 'hard'] as const).map((level) =>
    longestPause(fuseEndsAt - 3000, level),
  );
  expect([2500, easy, medium, hard]).toEqual([2500, easy, medium, hard].sort((a = 0, b = 0) => b - a));

  const second = { decide: () => throwing, pauseMs: () => 1000 };
  const bot = botPlayer(hotPotato, 'hard');
  const endings = Array.from({ length: 300 }, (_, seed) => playMatch(hotPotato, seed, [second, bot]).ending);
  // More than a third of the matches, where an even game would give half.
  expect(endings.filter(({ winners }) => winners.includes('ann')).length).toBeGreaterThan(100);
});
