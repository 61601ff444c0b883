/*
 * Starts a server on a file with the data of an earlier version and checks that its two players
 * can still use it. The SQL fills a new database first; then the owner's stored session, a new
 * sign-in of the guest, the paths that read and a move in the running match are tried. At last two
 * more players create records of the same kinds, and a comparison inside the file shows which of
 * their fields the earlier records lack.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { expect, test } from 'vitest';
import type { NotificationRecord } from '#rules/records/social.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { routeFamilies } from '../api/families.ts';
import { move, openRoom, sit, start, until } from '../rooms/testTable.ts';
import { databasePath } from '../store.ts';
import {
  createDevice,
  createPlayer,
  signIn,
  startTestServer,
  type TestPlayer,
  type TestServer,
} from '../testPlayer.ts';

/**
 * What the server of December 2026 stored when two players had met and begun a game of chess. It stays as it is:
 * migrations have to bring it up to date.
 */
const earlierData = readFileSync(new URL('earlierData.sql', import.meta.url), 'utf8');

/** Paths of all calls that read. */
function findReadPaths({ context }: TestServer): string[] {
  const paths: string[] = [];
  const note = (method: string, path: string) => {
    if (method === 'GET') paths.push(path);
  };
  // Registers the routes with a function that only notes their paths. All four levels of access
  // share it, so paths for staff and admins are in the list too.
  for (const family of routeFamilies) family({ anyone: note, user: note, staff: note, admin: note }, context);
  return paths;
}

/** Creates new records of the kinds that the earlier data contain. */
async function meet(one: TestPlayer, other: TestPlayer) {
  await one.call('POST', '/friends/requests', { receiverId: other.id });
  const [notification] = (await other.call<NotificationRecord[]>('GET', '/notifications')).body;
  await other.call('POST', `/friends/requests/${notification?.friendRequest?.id}/accept`);
  await one.call('POST', `/chat/${other.id}/messages`, { message: 'سلام' });
  const seats = await openRoom([one, other], 'chess');
  await start(seats);
  for (const { socket } of seats) socket.close();
}

/** Where the new records of each earlier collection begin. */
const lastPositions = 'SELECT collection, max(position) AS last FROM records GROUP BY collection';

/** Fields that new records of a collection have and earlier ones lack. */
const missingFields = (collection: string) => `
  SELECT DISTINCT '${collection}.' || field.key
  FROM "${collection}" new, json_each(new.json) field JOIN "${collection}" earlier
  WHERE new.position > $last AND earlier.position <= $last
    AND json_type(earlier.json, '$.' || field.key) IS NULL`;

test('players of earlier versions stay signed in, see everything and go on with their match', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-earlier-'));
  const device = createDevice();
  const database = new Database(databasePath(dataFolder));
  // Puts the public key of the device made here into the stored data, so that the owner can go on
  // with the earlier session without signing in.
  database.exec(earlierData.replaceAll('"that of the test"', JSON.stringify(device.publicKeyJwk)));
  // Has to be read before the server starts, because these positions later separate the earlier
  // records from those that the test adds.
  const earlier = database.prepare<[], { collection: string; last: number }>(lastPositions).all();
  database.close();

  const server = await startTestServer({ dataFolder });
  const { store } = server.context;
  const [room] = store.rooms.all();
  const [sara, reza] = room?.members.map(({ userId }) => userId) ?? [];
  if (!room || !sara || !reza) throw new Error('Nobody is in the room.');
  const owner = createPlayer(server, { token: 'sara', user: { id: sara } }, device);
  const guest = await signIn(server, '+989120000002');
  expect((await guest.call<UserRecord>('GET', '/auth/me')).body).toMatchObject({ id: reza, fullName: 'رضا' });

  // A path parameter without an entry here gets the id of `reza`.
  const ids: Record<string, string> = { gameId: room.gameId, roomId: room.id, provinceId: '1', userA: sara };
  const failed: string[] = [];
  for (const path of findReadPaths(server)) {
    const { body, status } = await owner.call(
      'GET',
      path.replace(/:(\w+)/g, (_, name) => ids[name] ?? reza),
    );
    // Statuses below 500, such as a refusal, do not count. Failures are collected, so one run
    // names every path that broke.
    if (status >= 500) failed.push(`${path} ${JSON.stringify(body)}`);
  }
  expect(failed).toEqual([]);

  const seats = [sit(owner, room.id), sit(guest, room.id)];
  const [white] = seats;
  await until('both see the match', () => seats.every(({ state }) => state !== null));
  if (white) await move(seats, white, 'chess:move', { from: { row: 7, col: 6 }, to: { row: 5, col: 5 } });
  for (const { socket } of seats) socket.close();

  await meet(await signIn(server, '+989120000003'), await signIn(server, '+989120000004'));
  await server.close();
  const written = new Database(databasePath(dataFolder), { readonly: true });
  // With a last position of 2, a field of record 3 is reported as soon as record 1 or 2 lacks it.
  // A field stored as null counts as present, because `json_type` then gives the text 'null' and
  // not an SQL NULL.
  const missing = earlier.flatMap(({ collection, last }) =>
    written.prepare(missingFields(collection)).pluck().all({ last }),
  );
  expect(missing).toEqual([]);
  written.close();
  rmSync(dataFolder, { recursive: true });
});
