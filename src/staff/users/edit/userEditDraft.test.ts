/*
 * Checks which patch an edited draft produces and which number texts are refused. Drafts are made
 * by laying a small change over the one opened from a sample user, as the edit dialog does.
 */
import { expect, test } from 'vitest';
import { makeUser } from '../testUser.ts';
import { findInvalidNumber, type UserEditDraft, userEditDraftOf, userEditPatch } from './userEditDraft.ts';

const user = makeUser({ fullName: 'سارا', bio: 'سلام', xp: 120, gem: 30 });
const opened = userEditDraftOf(user);
/**
 * Sent even when nothing was edited. The five number fields are missing because an untouched
 * number must not be written.
 */
const unchanged = {
  fullName: 'سارا',
  phone: '+989120000000',
  birthDateShamsi: null,
  gender: null,
  province: null,
  city: null,
  bio: 'سلام',
  role: 'normal',
  showStaffBadge: true,
};

// An emptied XP is sent as 0 and a name of blanks as null, while ' نو ' loses its outer spaces.
test.each<[Partial<UserEditDraft>, object]>([
  // Whatever the player won, bought or uploaded meanwhile stays.
  [{ bio: ' نو ' }, { bio: 'نو' }],
  [{ gem: '45' }, { gem: 45 }],
  [
    { xp: '', castleLevel: '3' },
    { xp: 0, castleLevel: 3 },
  ],
  [
    { fullName: ' ', gender: 'female', role: 'observer' },
    { fullName: null, gender: 'female', role: 'observer' },
  ],
])('the change %j sends %j', (change, sent) => {
  expect(userEditPatch({ ...opened, ...change }, opened, 'normal')).toEqual({ ...unchanged, ...sent });
});

test('an administrator keeps his role', () => {
  expect(userEditPatch(opened, opened, 'admin')).not.toHaveProperty('role');
});

// The third case breaks two rules; XP is reported because its rule comes first. An empty castle
// level counts as 0, below its least value of 1.
test.each<[Partial<UserEditDraft>, RegExp | null]>([
  [{}, null],
  [{ xp: '', gem: '', xpMinerLevel: '', gemMinerLevel: '0' }, null],
  [{ xp: '1.5', gem: '-1' }, /^XP/],
  [{ gem: '-1' }, /^Gem/],
  [{ castleLevel: '' }, /قلعه/],
  [{ xpMinerLevel: '-1' }, /ماینر XP/],
  [{ gemMinerLevel: '0.5' }, /ماینر Gem/],
])('the numbers %j are refused with %s', (change, refusal) => {
  const message = findInvalidNumber({ ...opened, ...change });
  if (refusal) expect(message).toMatch(refusal);
  else expect(message).toBeNull();
});
