/*
 * Checks the leaderboards against a store in memory and a clock that moves only when a test
 * changes `time`. Membership of a list comes from a search that is reused for five seconds, while
 * names and scores are read at each call, and the tests tell these two apart. Each test gets its
 * own store and reader, since the reader keeps its latest search between calls.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { LeaderboardEntry } from '#rules/records/progression.ts';
import type { User } from '../store/accounts.ts';
import { pairKey } from '../store/social.ts';
import { openStore, type Store } from '../store.ts';
import { createUser, userOrRefuse } from './account.ts';
import { createLeaderboards } from './leaderboard.ts';
import { addResult } from './results.ts';

const start = Date.parse('2026-05-01T12:00:00Z');
let time: number;
let store: Store;
let read: ReturnType<typeof createLeaderboards>;

beforeEach(() => {
  time = start;
  store = openStore(':memory:');
  read = createLeaderboards({ store, now: () => time });
});
afterEach(() => store.close());

const join = (fullName: string, xp: number, traits: Partial<User> = {}) =>
  createUser(store, time, { fullName, xp, ...traits });
/**
 * Starts from the stored record, not the one passed in, so changes from earlier calls are kept.
 */
const give = ({ id }: Readonly<User>, traits: Partial<User>) =>
  store.users.put({ ...userOrRefuse(store, id), ...traits });
const play = ({ id }: Readonly<User>, score: number) =>
  addResult(store, {
    userId: id,
    gameId: 'chess',
    score,
    outcome: 'won',
    createdAt: new Date(time).toISOString(),
  });
const standings = (entries: LeaderboardEntry[]) =>
  entries.map(({ fullName, totalScore }) => `${fullName} ${totalScore}`);

test('points count at once, a player who was not among the best follows within seconds', async () => {
  // Sixty players with 1000 to 1059 points, ten more than a list holds: p10 to p59 are in, and p0,
  // Sara and Mina are not.
  const weakest = join('p0', 1000);
  for (let index = 1; index < 59; index += 1) join(`p${index}`, 1000 + index);
  const best = join('p59', 1059);
  const sara = join('سارا', 10);
  const mina = join('مینا', 20);
  // This read starts the search whose result the next reads share until the clock moves.
  expect((await read(sara)).global.map(({ fullName }) => fullName)).not.toContain('سارا');

  const richSara = give(sara, { xp: 5000 });
  give(weakest, { xp: 4000 });
  give(best, { xp: 3000, fullName: 'نام تازه' });
  // Sara is listed because the reader is added to the players found. p59 was found earlier and
  // shows its new name and points, but p0 is missing despite 4000 points until the next search.
  expect(standings((await read(richSara)).global).slice(0, 3)).toEqual([
    'سارا 5000',
    'نام تازه 3000',
    'p58 1058',
  ]);
  // The fifty found and the reader make 51, and ranking cuts them back to 50.
  expect((await read(richSara)).global).toHaveLength(50);
  expect(standings((await read(mina)).global)[0]).toBe('نام تازه 3000');

  // Exactly the search interval, which is enough for a new search.
  time += 5000;
  expect(standings((await read(mina)).global).slice(0, 3)).toEqual(['سارا 5000', 'p0 4000', 'نام تازه 3000']);
  // The search still holds Sara's id, but an id without an account is skipped.
  store.users.delete(sara.id);
  expect(standings((await read(mina)).global)[0]).toBe('p0 4000');
});

test('the monthly list counts points of this Persian month, and no list has staff', async () => {
  const [sara, mina, admin] = [join('سارا', 0), join('مینا', 0), join('مدیر', 900, { role: 'admin' })];
  play(sara, 30);
  // Points that are not above zero keep a player off the monthly list.
  play(mina, -5);
  play(admin, 100);
  expect(standings((await read(sara)).monthly)).toEqual(['سارا 30']);
  play(mina, 45);
  // Mina has -5 + 45 = 40. The search is still the one that found only Sara, so Mina is listed as
  // the reader.
  expect(standings((await read(mina)).monthly)).toEqual(['مینا 40', 'سارا 30']);
  // Being the reader does not bring staff into a list.
  expect(standings((await read(admin)).global)).toEqual(['سارا 0', 'مینا 0']);
  // The clock goes from 11 Ordibehesht to 11 Khordad 1405, so the points belong to a past month.
  time += 31 * 86_400_000;
  expect((await read(sara)).monthly).toEqual([]);
});

test('the list of friends has them and the player, with the points of the moment', async () => {
  const [sara, mina, nima] = [join('سارا', 10), join('مینا', 20), join('نیما', 30)];
  expect(standings((await read(sara)).friends)).toEqual(['سارا 10']);
  const userIds: [string, string] = [mina.id, sara.id];
  store.friendships.put({ id: pairKey(...userIds), userIds, createdAt: new Date(time).toISOString() });
  give(mina, { xp: 5 });
  expect(standings((await read(sara)).friends)).toEqual(['سارا 10', 'مینا 5']);
  expect(standings((await read(nima)).friends)).toEqual(['نیما 30']);
});
