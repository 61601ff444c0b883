/*
 * Checks edits by staff through HTTP calls to a test server: when lists are sent again, which
 * patches are refused, and what becomes of pictures, bots and cities. The tests share one server,
 * one admin and one player, and run in order, so each finds the state that the one before has
 * left. That is why some tests tidy up at their end.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { AdminUserRecord, BotRecord } from '#rules/records/staffPeople.ts';
import type { AdminRoomRecord } from '#rules/records/staffRooms.ts';
import { storedUploadUrl } from '../files/origin.ts';
import { createUser } from '../players/account.ts';
import { findGame } from '../rooms/testTable.ts';
import {
  call,
  createPlayer,
  signIn,
  startTestServer,
  type TestPlayer,
  type TestServer,
} from '../testPlayer.ts';

let server: TestServer;
let admin: TestPlayer;
let sara: TestPlayer;

beforeAll(async () => {
  server = await startTestServer();
  admin = await signIn(server, '+989210000021', 'مدیر');
  server.give(admin, { role: 'admin' });
  sara = await signIn(server, '+989210000022', 'سارا');
});
afterAll(() => server.close());

/**
 * An empty patch changes nothing, so edit({}) serves to read the record as it is now.
 */
const edit = (patch: object) => admin.call<AdminUserRecord>('PATCH', `/admin/users/${sara.id}`, patch);

/** As a browser asks that has the list of this version. */
function poll<T>(path: string, etag: string) {
  // The version goes along twice, in the query and in the header, where it gets back the quotes
  // that versionOf strips. Status 304 then means that the list is still the same.
  return call<T>(server, 'GET', `${path}?etag=${etag}`, undefined, {
    Authorization: `Bearer ${admin.token}`,
    'x-pop': admin.device.prove(),
    'If-None-Match': `"${etag}"`,
    'Cache-Control': 'no-cache',
  });
}

const versionOf = ({ headers }: { headers: Headers }) => (headers.get('ETag') ?? '').replaceAll('"', '');

test('visits and points are in the users list at the next poll; in one of more than 1,000 users once a minute', async () => {
  // Bound before the spy replaces it; otherwise the mock would call itself without end. Raising
  // "ahead" moves the server's clock forward without waiting.
  const clock = performance.now.bind(performance);
  let ahead = 0;
  const spy = vi.spyOn(performance, 'now').mockImplementation(() => clock() + ahead);
  const { store } = server.context;
  const rowOfSara = ({ body }: { body: AdminUserRecord[] }) => body.find(({ id }) => id === sara.id);
  const pollUsers = (before: { headers: Headers }) =>
    poll<AdminUserRecord[]>('/admin/users', versionOf(before));

  let latest = await admin.call<AdminUserRecord[]>('GET', '/admin/users');
  // The number is also the seconds of the visit: 10 gives 00:00:10. Both fields change in each
  // round, so a row from the round before can't pass.
  for (const xp of [10, 20]) {
    server.give(sara, { lastSeenAt: `2026-01-01T00:00:${xp}.000Z`, xp });
    latest = await pollUsers(latest);
    expect(rowOfSara(latest)).toMatchObject({ lastSeenAt: `2026-01-01T00:00:${xp}.000Z`, xp });
  }

  // With the admin and the player, 999 more make 1,001 users, just above the limit of 1,000.
  const crowd = store.change(() =>
    Array.from({ length: 999 }, (_, index) => createUser(store, index, { fullName: `بازیکن ${index}` })),
  );
  latest = await admin.call<AdminUserRecord[]>('GET', '/admin/users');
  expect(latest.body).toHaveLength(1001);
  server.give(sara, { xp: 50 });
  ahead = 30_000;
  // Half a minute later the poll still gets the old version, although the points have changed.
  expect((await pollUsers(latest)).status).toBe(304);
  ahead = 61_000;
  latest = await pollUsers(latest);
  expect(rowOfSara(latest)?.xp).toBe(50);
  server.give(sara, { gem: 7 });
  // A request without a version gets the new gems at once, with the clock standing still since the
  // last poll.
  expect(rowOfSara(await admin.call<AdminUserRecord[]>('GET', '/admin/users'))?.gem).toBe(7);
  server.give(sara, { bio: 'سلام' });
  ahead = 66_000;
  // Only five seconds have passed since the last poll, yet a new bio is there: it does not wait
  // for the minute as points do.
  expect(rowOfSara(await pollUsers(latest))?.bio).toBe('سلام');

  // The next test expects exactly two users in the list.
  store.change(() => {
    for (const { id } of crowd) store.users.delete(id);
  });
  spy.mockRestore();
});

test('lists are sent again only when something in them has changed', async () => {
  const users = await admin.call<AdminUserRecord[]>('GET', '/admin/users');
  expect(users.body.map(({ fullName }) => fullName)).toEqual(['مدیر', 'سارا']);
  const version = versionOf(users);
  // This call is about the player's account, but nothing that the list shows, so the version must
  // stay the same.
  await sara.call('PATCH', '/users/me/app-tutorial');
  expect(versionOf(await admin.call('GET', '/admin/users'))).toBe(version);
  expect((await poll('/admin/users', version)).status).toBe(304);
  await edit({ bio: 'تازه' });
  const changed = await poll<AdminUserRecord[]>('/admin/users', version);
  // The player signed in after the admin and is therefore last in the list.
  expect(changed.body.at(-1)?.bio).toBe('تازه');
  expect((await poll('/admin/users', versionOf(changed))).status).toBe(304);

  const empty = await admin.call<AdminRoomRecord[]>('GET', '/admin/rooms');
  expect(empty.body).toEqual([]);
  await sara.call('POST', `/games/${(await findGame(sara, 'chess')).id}/rooms`, {});
  const rooms = await poll<AdminRoomRecord[]>('/admin/rooms', versionOf(empty));
  expect(rooms.body).toMatchObject([{ status: 'waiting', players: [{ userUuid: sara.id, isBot: false }] }]);
  await sara.call('PATCH', '/auth/profile', { fullName: 'سارا ۲' });
  // The room itself is unchanged; the new name of its player is enough to make the list a new one.
  expect((await poll('/admin/rooms', versionOf(rooms))).status).toBe(200);
});

test('each address of the server shows pictures under its own name', async () => {
  server.give(sara, { avatarUrl: storedUploadUrl('avatars/a.png') });
  const { port } = new URL(server.url);
  // The first address is asked again after the other one, so a list kept from the other address
  // would show in the third round.
  for (const host of ['127.0.0.1', 'localhost', '127.0.0.1']) {
    const url = `http://${host}:${port}`;
    const list = await createPlayer({ url }, { token: admin.token, user: admin }, admin.device).call<
      AdminUserRecord[]
    >('GET', '/admin/users');
    expect(list.body.at(-1)?.avatarUrl).toBe(`${url}/uploads/Nuvaro/avatars/a.png`);
  }
  server.give(sara, { avatarUrl: null });
});

test('only what may be so is stored', async () => {
  const accepted: [object, object][] = [
    [{ birthDateShamsi: '1370-01-02' }, { birthDateShamsi: '1370-01-02' }],
    [
      { province: 'فارس', city: 'شیراز' },
      { province: 'فارس', city: 'شیراز' },
    ],
    [
      { province: null, city: null, bio: '  ', gender: null },
      { province: null, city: null, bio: null },
    ],
    [{ phone: '۰۹۲۱ ۰۰۰ ۰۰۲۳' }, { phone: '+989210000023' }],
    [
      { castleLevel: 3, gem: 0 },
      { castleLevel: 3, gem: 0 },
    ],
  ];
  // The patches build on each other: the third clears the place that the second has set. Persian
  // digits and spaces in a phone number end up as plain digits with the country code, and a bio of
  // blanks as null.
  for (const [patch, expected] of accepted) expect((await edit(patch)).body).toMatchObject(expected);
  // The third value is the status, 400 if left out. The phone number that is in use is the
  // admin's, and the city exists, but in another province.
  const refused: [object, string, number?][] = [
    [{ phone: null }, 'Phone number is required'],
    [{ phone: ' ' }, 'Phone number is required'],
    [{ phone: '+989210000021' }, 'Phone number is already in use', 409],
    [{ castleLevel: 0 }, 'Invalid request'],
    [{ xp: -1 }, 'Invalid request'],
    [{ gem: 1.5 }, 'Invalid request'],
    [{ role: 'admin' }, 'Invalid request'],
    [{ province: 'فارس', city: 'تبریز' }, 'Invalid city'],
    [{ birthDateShamsi: '1370-13-01' }, 'Birth date is invalid'],
    [{ avatarUrl: 'https://elsewhere.example/1.png' }, 'تصویر نمایه نامعتبر است.'],
  ];
  for (const [patch, message, status = 400] of refused) {
    expect(await edit(patch)).toMatchObject({ status, body: { message } });
  }
});

test('a picture that staff upload for somebody is his own', async () => {
  const form = new FormData();
  const pixel = 'R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
  form.append('file', new Blob([Buffer.from(pixel, 'base64')], { type: 'image/gif' }), 'x.gif');
  const { url } = (await admin.call<{ url: string }>('POST', '/uploads/avatar', form)).body;
  expect((await edit({ avatarUrl: url })).body.avatarUrl).toBe(url);
  // The admin uploaded the picture, but saving the edit has made the player its owner, so he can
  // use and delete it himself.
  expect((await sara.call('PATCH', '/auth/profile', { avatarUrl: url })).status).toBe(200);
  expect((await sara.call('POST', '/uploads/avatar/delete', { url })).status).toBe(200);
  // Deleting the file has also taken it out of the profile.
  expect((await edit({})).body.avatarUrl).toBeNull();
});

test('an observer who loses his role no longer acts as a bot', async () => {
  server.give(sara, { role: 'observer' });
  const { botId, token } = await actAsBot();
  expect((await edit({ role: 'normal' })).body.role).toBe('normal');
  // The token is the one for the bot, while the proof comes from the observer's own device.
  const headers = { Authorization: `Bearer ${token}`, 'x-pop': sara.device.prove() };
  expect((await call(server, 'GET', '/auth/me', undefined, headers)).status).toBe(401);
  // Status 403 and not 401: his own session goes on, only the right to act as a bot is gone.
  expect((await sara.call('POST', `/admin/bots/${botId}/impersonate`)).status).toBe(403);

  async function actAsBot() {
    const bot = (await sara.call<BotRecord>('POST', '/admin/bots')).body;
    expect(bot.fullName).toMatch(/^ربات \d+$/);
    const { body } = await sara.call<{ token: string }>('POST', `/admin/bots/${bot.id}/impersonate`);
    return { botId: bot.id, token: body.token };
  }
});

test('a bot keeps its fields, and its new points and strength count', async () => {
  const { id } = (await admin.call<BotRecord>('POST', '/admin/bots')).body;
  const change = (patch: object) => admin.call<BotRecord>('PATCH', `/admin/bots/${id}`, patch);
  // The multiplier 0.29 is a hard case for a check of two decimals: 0.29 * 100 gives
  // 28.999999999999996 in floating point, yet it must be accepted.
  const traits = {
    fullName: 'نیما',
    botDifficulty: 'hard',
    botScoreMultiplier: 0.29,
    botRealName: 'نیما نوری',
  };
  expect((await change(traits)).body).toMatchObject(traits);
  // The answer must still hold all traits, so a change made by another route does not reset them.
  expect((await admin.call('PATCH', `/admin/users/${id}/super-vip`, { superVip: true })).body).toMatchObject({
    ...traits,
    superVip: true,
  });
  // One multiplier has three decimals, one is too large, and a bot can't lose its name.
  for (const patch of [{ botScoreMultiplier: 1.005 }, { botScoreMultiplier: 101 }, { fullName: null }]) {
    expect((await change(patch)).status).toBe(400);
  }
  // The shortest stay is longer than the longest.
  const stay = { postGameStayMinSeconds: 9, postGameStayMaxSeconds: 8 };
  expect((await admin.call('PATCH', '/admin/bot-settings', stay)).status).toBe(400);
  expect((await admin.call('DELETE', `/admin/bots/${id}`)).status).toBe(200);
  expect((await change({ fullName: 'x' })).status).toBe(404);
});

test('a renamed city is renamed in the profiles of its people', async () => {
  await edit({ province: 'یزد', city: 'تفت' });
  const cities = await admin.call<{ id: number; name: string }[]>(
    'GET',
    '/admin/locations/provinces/31/cities',
  );
  const city = cities.body.find(({ name }) => name === 'تفت');
  const path = `/admin/locations/cities/${city?.id}`;
  expect((await admin.call('PATCH', path, { name: 'میبد' })).status).toBe(409);
  expect((await admin.call('PATCH', path, { name: 'تفتان' })).body).toEqual({ id: city?.id, name: 'تفتان' });
  expect((await edit({})).body.city).toBe('تفتان');
  expect((await admin.call('DELETE', path)).status).toBe(200);
  // The city is no longer in the list, but the patch repeats the stored place, so readPlace
  // returns it without a lookup and the new bio is saved.
  expect((await edit({ province: 'یزد', city: 'تفتان', bio: 'x' })).status).toBe(200);
});
