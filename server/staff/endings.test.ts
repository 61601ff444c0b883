/*
 * Checks how a running match ends when staff step in: by deleting a player, deleting the room or
 * giving a timeout. For each test playTogether makes a new pair of friends with a conversation and
 * a match, so the tests don't depend on each other's players. What the server sends over the
 * sockets arrives later than the answer to the call, so the tests wait for it with until.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { FriendRecord } from '#rules/records/social.ts';
import { readResults } from '../players/results.ts';
import { letTimePass, openRoom, type Seat, start, until } from '../rooms/testTable.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let admin: TestPlayer;
let lastPhone = 9_000_000;
const seats: Seat[] = [];

const newPlayer = (name: string) => {
  // Each player gets a number of his own: the first is +989119000001, the next ends in 2.
  lastPhone += 1;
  return signIn(server, `+98911${lastPhone}`, name);
};

/** Two friends in the middle of a match, who have written to each other. */
async function playTogether() {
  // Signed in one after the other, so the first of the two has the lower number; a test below
  // counts on that.
  const [sara, reza] = [await newPlayer('سارا'), await newPlayer('رضا')];
  await sara.call('POST', '/friends/requests', { receiverId: reza.id });
  const requestId = server.context.store.friendRequests.last('sender', sara.id)?.id;
  await reza.call('POST', `/friends/requests/${requestId}/accept`, {});
  await sara.call('POST', `/chat/${reza.id}/messages`, { message: 'بزن بریم' });
  const table = await openRoom([sara, reza], 'quoridor');
  // Noted before the match starts, so that the sockets are closed even if starting fails.
  seats.push(...table);
  await start(table);
  const [first, second] = table;
  if (!first || !second) throw new Error('Two seats are needed.');
  letTimePass(server, first.matchId);
  return { sara, reza, atSara: first, atReza: second };
}

beforeAll(async () => {
  server = await startTestServer();
  admin = await newPlayer('مدیر');
  server.give(admin, { role: 'admin' });
});
afterEach(() => {
  // Taking the seats out empties the list, so no socket is closed again after the next test.
  for (const { socket } of seats.splice(0)) socket.close();
});
afterAll(() => server.close());

test('whoever is deleted in the middle of a match is gone everywhere, and his opponent has won', async () => {
  const { atReza, atSara, reza, sara } = await playTogether();
  expect((await admin.call('DELETE', `/admin/users/${sara.id}`)).status).toBe(200);

  await until('the match has its result', () => atReza.finished.length === 1);
  expect(atReza.finished[0]?.result?.winners).toEqual([reza.id]);
  // The result still names the deleted player.
  expect(atReza.finished[0]?.players?.map(({ fullName }) => fullName)).toContain('سارا');
  await until('he is alone', () => atReza.room?.players.length === 1);
  const friends = (await reza.call<FriendRecord[]>('GET', '/friends')).body;
  expect(friends.map(({ fullName }) => fullName)).not.toContain('سارا');
  expect(atReza.heard).toContain('social:friends-updated');
  expect((await reza.call('GET', `/chat/${sara.id}`)).status).toBe(404);

  await until('her page is disconnected', () => !atSara.socket.connected);
  // Her old token is still recognised well enough to tell her why she is out.
  expect(await sara.call('GET', '/auth/me')).toMatchObject({
    status: 401,
    body: { code: 'ACCOUNT_DELETED' },
  });
  const { store } = server.context;
  expect([...store.directMessages.all()].some(({ senderId }) => senderId === sara.id)).toBe(false);
  // One less than the last number is hers. It is free again, and signing in with it makes a new
  // account.
  expect((await signIn(server, `+98911${lastPhone - 1}`, 'سارا')).id).not.toBe(sara.id);
});

test('a room that staff delete sends its players away without a result', async () => {
  const { atReza, atSara, reza } = await playTogether();
  const { store } = server.context;
  expect((await admin.call('DELETE', `/admin/rooms/${atReza.roomId}`)).status).toBe(200);
  await until('both know', () => atReza.errors.length === 1 && atSara.errors.length === 1);
  expect(atReza.errors[0]).toMatchObject({ roomId: atReza.roomId, code: 'ROOM_NOT_FOUND' });
  expect(atReza.errors[0]?.closingNotice).toContain('بست');
  expect((await reza.call('GET', '/rooms/current-membership')).body).toBeNull();
  expect(store.matches.get(atReza.matchId)).toBeUndefined();
  // Neither the scores nor the results know of the match, so it counts for nobody.
  expect([store.gameScores.count('user', reza.id), readResults(store, reza.id)]).toEqual([0, []]);
  expect((await admin.call('DELETE', `/admin/rooms/${atReza.roomId}`)).status).toBe(404);
});

test('a timeout takes the player out of his match at once', async () => {
  const { atReza, reza, sara } = await playTogether();
  // The year 1500 of the Persian calendar begins in March 2121, so the timeout can't run out
  // during the test.
  const until2121 = { untilDate: '1500/01/01', untilTime: '06:31' };
  await admin.call('POST', `/admin/users/${sara.id}/timeout`, until2121);
  await until('the match has its result', () => atReza.finished.length === 1);
  expect(atReza.finished[0]?.result?.winners).toEqual([reza.id]);
  // A timeout ends the match, but not the session.
  expect((await sara.call('GET', '/auth/me')).status).toBe(200);
});
