/*
 * Checks which bots a filter keeps, how many filters are counted as active, and how the result is
 * ordered. Partial filters are laid over the defaults, so each case names only what it changes.
 */
import { expect, test } from 'vitest';
import {
  type BotListFilter,
  countBotListFilter,
  defaultBotListFilter,
  filterAndSortBots,
} from './botListFilter.ts';
import { makeBot } from './testBot.ts';

/**
 * The gaps are deliberate inputs: a bio of one space counts as no bio, and the padded name with
 * Latin digits counts as a default name.
 */
const bots = [
  makeBot({ id: 'named', fullName: 'نیلوفر', age: 20, gender: 'female', bio: 'سلام', xp: 5 }),
  makeBot({ id: 'numbered', fullName: ' ربات 77 ', age: 40, avatarUrl: 'a.jpg', bio: ' ' }),
  // Only the server's own digits make a default name.
  makeBot({ id: 'persian digits', fullName: 'ربات ۱۲۳۴', province: 'تهران', city: 'ری', xp: 5 }),
  makeBot({ id: 'nameless', fullName: null, age: 30, gender: 'male' }),
];

const shown = (filter: Partial<BotListFilter>) =>
  filterAndSortBots(bots, { ...defaultBotListFilter, ...filter }).map(({ id }) => id);

// Two age bounds count as one filter, and both ends are inclusive: 20 to 30 keeps the bots aged 20
// and 30. The unreadable "ten" limits nothing but is still counted, while a minimum above the
// maximum keeps nobody.
test.each<[Partial<BotListFilter>, string[], count: number]>([
  [{}, ['named', 'numbered', 'persian digits', 'nameless'], 0],
  [{ gender: 'female' }, ['named'], 1],
  [{ hasCustomName: 'no' }, ['numbered', 'nameless'], 1],
  [{ hasCustomName: 'yes', hasBio: 'no' }, ['persian digits'], 2],
  [{ hasProvince: 'yes', hasCity: 'yes' }, ['persian digits'], 2],
  [{ hasAvatar: 'yes' }, ['numbered'], 1],
  [{ ageMin: '20', ageMax: ' 30 ' }, ['named', 'nameless'], 1],
  [{ ageMax: 'ten', ageMin: ' ' }, ['named', 'numbered', 'persian digits', 'nameless'], 1],
  [{ ageMin: '30', ageMax: '20' }, [], 1],
])('the filter %j keeps %j', (filter, kept, count) => {
  expect(shown(filter)).toEqual(kept);
  expect(countBotListFilter({ ...defaultBotListFilter, ...filter })).toBe(count);
});

test('bots are sorted by a number, equal ones by age of the account', () => {
  const [old, recent] = ['2026-01-01T08:00:00.000Z', '2026-01-02T08:00:00.000Z'];
  const rows = [
    makeBot({ id: 'asked', createdAt: old, pendingReceivedFriendRequestCount: 3, xp: 1 }),
    makeBot({ id: 'asking', createdAt: recent, sentFriendRequestCount: 3, xp: 1 }),
    makeBot({ id: 'lonely', createdAt: old, xp: 9 }),
  ];
  const sorted = (sortBy: BotListFilter['sortBy']) =>
    filterAndSortBots(rows, { ...defaultBotListFilter, sortBy }).map(({ id }) => id);
  expect(sorted('createdAt')).toEqual(['asking', 'asked', 'lonely']);
  // Received and sent requests weigh the same, so both bots score 3 and the newer account comes
  // first.
  expect(sorted('friendRequests')).toEqual(['asking', 'asked', 'lonely']);
  expect(sorted('xp')).toEqual(['lonely', 'asking', 'asked']);
});
