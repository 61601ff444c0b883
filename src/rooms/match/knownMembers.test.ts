/*
 * Checks how the member list carries over from one room record to the next, by feeding the result
 * of one call into the second as the hook does.
 */
import { expect, it } from 'vitest';
import type { RoomPlayer } from '#rules/records/room.ts';
import { rememberMembers } from './knownMembers.ts';

const member = (id: string, extra: Partial<RoomPlayer> = {}): RoomPlayer => ({
  id,
  userUuid: id,
  userId: `1000${id}`,
  fullName: `name ${id}`,
  avatarUrl: null,
  isBot: false,
  isReady: true,
  isConnected: true,
  disconnectedUntil: null,
  seatIndex: null,
  cancelRequested: false,
  gameScore: 10,
  hasActiveSubscription: false,
  ...extra,
});

/**
 * The arguments are the members listed as having left the running match.
 */
const match = (...leavers: RoomPlayer[]) => ({ matchId: 'M', gameSlug: 'ludo', leavers });

it('keeps who has left the room, without their old troubles, and takes what is new of the others', () => {
  const gone = { isConnected: false, disconnectedUntil: '2026-01-01T00:00:00Z', cancelRequested: true };
  const players = [member('a'), member('b', gone)];
  const before = rememberMembers(new Map(), { activeMatch: match(), players });
  const after = rememberMembers(before, { activeMatch: null, players: [member('a', { gameScore: 20 })] });
  // Comparing arrays checks the order too: a stays before b, though its data are new.
  expect([...after.values()]).toEqual([member('a', { gameScore: 20 }), member('b')]);
});

it('shows who has left the match as absent, also while its result is shown', () => {
  // The leaver comes in as connected, so the absence expected below must be set by the function
  // itself.
  const during = rememberMembers(new Map(), { activeMatch: match(member('b')), players: [member('a')] });
  const after = rememberMembers(during, { activeMatch: null, players: [member('a')] });
  for (const members of [during, after]) {
    expect(members.get('b')).toEqual(member('b', { isConnected: false }));
  }
});
