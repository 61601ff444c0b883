/*
 * Plays the table arena module through its public methods, without a server or a clock: the tests
 * pass the time and the random source into the calls. Most of them build a state with chosen
 * shells, let Sara act on it, and compare the returned state with the expected one. States are
 * passed on and not changed in place, so one state can serve several checks. Sara's turn starts at
 * 3000, and the times in the tests are to be read against that moment.
 */
import { expect, test } from 'vitest';
import { createRandom } from '#rules/random.ts';
import type { TableArenaItem, TableArenaItemKind, TableArenaShell } from '#rules/table-arena/state.ts';
import { getTableArenaPhase } from '#rules/table-arena/timing.ts';
import type { GameAction } from '../module.ts';
import { plainSeat } from '../plainSeat.ts';
import type { ServerState } from './load.ts';
import { tableArena } from './tableArena.ts';

const startsAt = 3000;

/**
 * At most four players fit, since the names are cut from a list of four. The seed decides the load
 * and who begins, so a test that needs a certain player on turn must set him itself.
 */
function begin(count: number, seed = 1): ServerState {
  const random = createRandom(seed);
  const players = ['sara', 'reza', 'mina', 'omid'].slice(0, count).map(plainSeat);
  return tableArena.begin(tableArena.create({ players, ownerId: 'sara', settings: {}, random }), startsAt);
}

/** Sara's turn with these shells and one item of this kind. */
function table(shells: TableArenaShell[], kind: TableArenaItemKind = 'life', count = 3): ServerState {
  // The random load and the drawn first player are overwritten below, but the rest of the state is
  // what a real start gives. `playedIds` still holds the player who was drawn, so a test that
  // depends on it has to replace it too.
  const state = begin(count);
  const items = [{ id: 'item', kind }];
  const players = state.players.map((player) => (player.id === 'sara' ? { ...player, items } : player));
  // `shells` and `shellsRemaining` have to agree: the server plays from the first, while players
  // are shown just the second.
  return { ...state, currentTurnUserId: 'sara', shells, shellsRemaining: shells.length, players };
}

/**
 * The random source is made anew for each call, so the same action on the same state gives the
 * same result, whatever ran before it.
 */
const act = (state: ServerState, action: GameAction, now: number, userId = 'sara') =>
  tableArena.apply(state, userId, action, { now, random: createRandom(2) });
const pickup = { type: 'table_arena:pickup' };
const useItem = { type: 'table_arena:use_item', payload: { itemId: 'item' } };
const shootAt = (targetUserId: string) => ({ type: 'table_arena:shoot', payload: { targetUserId } });

const livesOf = ({ players }: ServerState, userId: string) =>
  players.find(({ id }) => id === userId)?.lives ?? 0;
const startOf = ({ turnStartedAt }: ServerState) => Date.parse(turnStartedAt ?? '');
/**
 * The phase is not stored in the state. It is worked out from the times and the last shot, so a
 * test can ask about any moment without advancing the game.
 */
const phaseAt = (state: ServerState, now: number) =>
  getTableArenaPhase(
    state.turnStartedAt,
    state.lastShot,
    now,
    state.loadRevealEndsAt,
    state.extraShotsRemaining,
  );

/** Sara picks up the gun and shoots at 5000. */
const fire = (state: ServerState, targetUserId: string) =>
  act(act(state, pickup, 3000), shootAt(targetUserId), 5000);

test('a shot decides lives, the next turn and what the table shows before it', () => {
  // The live shell takes one of Reza's three lives. A blank is left, so the turn passes without a
  // new load.
  const hit = fire(table(['live', 'blank']), 'reza');
  expect(hit).toMatchObject({ currentTurnUserId: 'reza', gunPickedUp: false, lastShot: { shell: 'live' } });
  expect(livesOf(hit, 'reza')).toBe(2);
  // These are 100, 1500, 3500 and 4500 ms after the shot at 5000. The next turn starts after the
  // shot's animation, the firing window and the pickup time, added up.
  expect([5100, 6500, 8500, 9500].map((now) => phaseAt(hit, now))).toEqual([
    'firing',
    'dwell',
    'pickup',
    'ready',
  ]);

  // A blank at oneself keeps the turn and leaves the gun in hand. The follow-up must wait for the
  // new turn start, so 6000 is too early, while the exact start is accepted without another
  // pickup.
  const lucky = fire(table(['blank', 'live']), 'sara');
  expect(lucky).toMatchObject({ currentTurnUserId: 'sara', gunPickedUp: true });
  expect(phaseAt(lucky, 5100)).toBe('firing');
  expect(() => act(lucky, shootAt('reza'), 6000)).toThrow('Wait for the follow-up shot');
  expect(act(lucky, shootAt('reza'), startOf(lucky)).currentTurnUserId).toBe('reza');

  // The only shell is spent, so the gun is loaded again and round 2 begins. The new load is shown
  // right up to the start of the turn, which is why both times are equal.
  const reloaded = fire(table(['blank']), 'reza');
  expect(reloaded).toMatchObject({ currentRound: 2, loadRevealEndsAt: reloaded.turnStartedAt });
  expect(phaseAt(reloaded, startOf(reloaded) - 100)).toBe('loadReveal');
});

// Each row gives the item, the shells, the target and what must hold after the shot. With "eject"
// the first live shell is gone, so the blank is fired and one of three shells is left. With "skip"
// Reza is passed over and his entry is used up, so Mina plays. With "double" the first of two
// shots leaves one, and Sara stays on turn.
test.each<[TableArenaItemKind, TableArenaShell[], string, object]>([
  ['life', ['live', 'blank'], 'reza', { currentTurnUserId: 'reza' }],
  ['eject', ['live', 'blank', 'live'], 'reza', { lastShot: { shell: 'blank' }, shellsRemaining: 1 }],
  ['skip', ['live', 'blank'], 'reza', { currentTurnUserId: 'mina', pendingSkipPlayerIds: [] }],
  ['double', ['live', 'blank'], 'reza', { currentTurnUserId: 'sara', extraShotsRemaining: 1 }],
  ['invert', ['live', 'blank'], 'reza', { lastShot: { shell: 'blank' } }],
])('the item "%s" acts and is used up', (kind, shells, target, expected) => {
  // 2000 is before the turn start but already within the pickup time that precedes it. The item
  // has to come before the pickup in `fire`, because nothing can be used once the gun is in hand.
  const used = act(table(shells, kind), useItem, 2000);
  expect(used.players[0]?.items).toEqual([]);
  // Only "life" changes the count, from 3 to 4; the other items leave Sara at her starting lives.
  expect(livesOf(used, 'sara')).toBe(kind === 'life' ? 4 : 3);
  expect(fire(used, target)).toMatchObject(expected);
});

test('nobody waits for the next turn of a player who is shot before it', () => {
  const skipped = act(table(['live', 'blank'], 'skip'), useItem, 2000);
  expect(skipped.pendingSkipPlayerIds).toEqual(['reza']);
  // With one life left, the live shell puts Reza out while his skip is still pending. The turn
  // order holds living players only, so an entry for him would never be met and would stay in the
  // list.
  const players = skipped.players.map((player) => (player.id === 'reza' ? { ...player, lives: 1 } : player));
  expect(fire({ ...skipped, players }, 'reza')).toMatchObject({
    currentTurnUserId: 'mina',
    pendingSkipPlayerIds: [],
  });
});

test('only the player who looks at the shell learns it; the order of the shells stays on the server', () => {
  // Looking at the shell takes time and holds back the pickup: at 4000 it is still refused, at
  // 6000 it is accepted.
  const peeked = act(table(['live', 'blank'], 'peek'), useItem, 3000);
  expect(tableArena.view?.(peeked, 'sara')).toMatchObject({ lastItemUse: { peekedShell: 'live' } });
  // A watcher who has no seat gets the same view as the opponents.
  for (const viewer of ['reza', 'mina', 'a watcher']) {
    const seen = JSON.stringify(tableArena.view?.(peeked, viewer));
    expect(seen).toContain('presentationEndsAt');
    // The quotes in the pattern matter. Without them it would also match `liveCount` and
    // `shellsRemaining`, which everybody may see.
    expect(seen).not.toMatch(/"live"|"blank"|"shells"|"known"/);
  }
  expect(() => act(peeked, pickup, 4000)).toThrow('Wait for the current shot to finish');
  expect(act(peeked, pickup, 6000).gunPickedUp).toBe(true);
});

// The rows also fix the order of the checks. The stranger is shot at without the gun in hand, yet
// the reason names the target, because the target is looked up before the times are compared. A
// shot without a payload is refused before anything else is looked at.
test.each<[string, GameAction, number, string, string]>([
  ['another one plays', pickup, 3000, 'reza', 'Not your turn'],
  ['too early', pickup, 1000, 'sara', 'Wait for the current shot to finish'],
  ['an item of nobody', { ...useItem, payload: { itemId: 'x' } }, 3000, 'sara', 'Item not found'],
  ['without the gun', shootAt('reza'), 3000, 'sara', 'Wait for the gun to be picked up'],
  ['a stranger', shootAt('x'), 3000, 'sara', 'Player not found in match'],
  ['no target', { type: 'table_arena:shoot' }, 3000, 'sara', 'Invalid game action'],
])('refuses: %s', (_, action, now, userId, reason) => {
  expect(() => act(table(['live']), action, now, userId)).toThrow(reason);
});

test('a turn that runs out ends with a shot at somebody else', () => {
  const state = table(['live', 'blank']);
  const random = createRandom(3);
  // Running out takes two steps: the first `onDue` lifts the gun and sets the time of the shot,
  // which `dueAt` then returns, and the second one fires.
  const dueAt = tableArena.dueAt(state) ?? 0;
  const held = tableArena.onDue(state, { now: dueAt, random });
  const fired = tableArena.onDue(held, { now: tableArena.dueAt(held) ?? 0, random });
  expect(dueAt).toBeGreaterThanOrEqual(startsAt + 25_000);
  expect(fired.lastShot).toMatchObject({ shooterUserId: 'sara', shell: 'live' });
  expect(fired.lastShot?.targetUserId).not.toBe('sara');
});

test('a player who leaves on his turn passes it on; the last one wins', () => {
  const moment = { now: 4000, random: createRandom(1) };
  const two = tableArena.leave(table(['live', 'blank']), 'sara', moment);
  expect(two.currentTurnUserId).toBe('reza');
  const one = tableArena.leave(two, 'mina', moment);
  // The losers are listed from the last to fall: Sara left first, so she comes after Mina.
  expect(tableArena.ending(one)).toEqual({ winners: ['reza'], losers: ['mina', 'sara'] });
});

test('a player who leaves during the loading or before the load was shown gives way to the next one', () => {
  const moment = { now: 1000, random: createRandom(1) };
  // This is the state before `begin`: nobody is on turn, but Mina is already drawn as the first.
  // When she leaves, the order wraps round from the last place to Sara.
  const waiting = { ...begin(3), currentTurnUserId: null, turnStartedAt: null, firstTurnUserId: 'mina' };
  expect(tableArena.begin(tableArena.leave(waiting, 'mina', moment), startsAt).currentTurnUserId).toBe(
    'sara',
  );

  // At 1000 the load is still being shown, as that lasts until 3000. Reza therefore gets the
  // reveal again, up to the start of his own turn.
  const next = tableArena.leave(table(['live', 'blank']), 'sara', moment);
  expect(next.currentTurnUserId).toBe('reza');
  expect(phaseAt(next, startOf(next) - 100)).toBe('loadReveal');
});

test('bots skip nobody who still waits for a turn, and choose among their useful items', () => {
  const skip: TableArenaItem = { id: 'skip', kind: 'skip' };
  const choicesOf = (state: ServerState, items: TableArenaItem[]) => {
    const players = state.players.map((player) => ({ ...player, items }));
    const random = createRandom(5);
    const choose = () => tableArena.botMove({ ...state, players }, 'sara', 'hard', random);
    // All 40 choices draw from one random source, so they can differ. Moves without an item drop
    // out below, and the set leaves each item once.
    const chosen = Array.from({ length: 40 }, () => choose()?.payload as { itemId: string } | undefined);
    return [...new Set(chosen.flatMap((payload) => payload?.itemId ?? []))].sort();
  };
  const first = table(['live', 'blank', 'blank']);
  expect(choicesOf({ ...first, playedIds: ['sara'] }, [skip])).toEqual([]);
  const playedIds = ['reza', 'mina', 'sara'];
  expect(choicesOf({ ...first, playedIds }, [skip, { id: 'peek', kind: 'peek' }])).toEqual(['peek', 'skip']);

  // Reza is skipped and Mina plays, so `playedIds` goes from Reza, Mina, Sara to Sara, Mina. Reza
  // is now waiting for a turn again, and the bot must keep its skip.
  const skipped = fire(act({ ...table(['live', 'blank'], 'skip'), playedIds }, useItem, 2000), 'mina');
  expect(skipped.currentTurnUserId).toBe('mina');
  expect(choicesOf({ ...skipped, currentTurnUserId: 'sara' }, [skip])).toEqual([]);
});

test.each([2, 3, 4])('%i bots play to the end', (count) => {
  for (let seed = 1; seed <= 60; seed += 1) {
    const random = createRandom(seed);
    let state = begin(count, seed);
    let now = startsAt;
    while (!tableArena.ending(state)) {
      const userId = state.currentTurnUserId ?? '';
      // The bot moves 1500 ms after the earliest moment it is allowed to, or after its previous
      // move if that is later. `now` therefore never goes back.
      now = Math.max(now, tableArena.botTurn(state, userId) ?? 0) + 1500;
      const action = tableArena.botMove(state, userId, 'hard', random);
      if (!action) throw new Error('The bot has no move.');
      state = tableArena.apply(state, userId, action, { now, random });
    }
    expect(tableArena.ending(state)?.losers).toHaveLength(count - 1);
    // The match's time limit.
    expect(now).toBeLessThan(900_000);
  }
});
