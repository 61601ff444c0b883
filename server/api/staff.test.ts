/*
 * Runs the staff routes against one test server with three signed-in accounts: an administrator,
 * an observer and a normal player. Server and accounts are shared, so what the first test saves,
 * such as the closed app, still holds in the second. The first test writes settings of the app and
 * reads them back through `/settings`; the second follows a chat ban from the request to the
 * player's socket and account, then tries restrictions that must be refused.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { UserRole } from '#rules/records/user.ts';
import { call, signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let admin: TestPlayer;
let observer: TestPlayer;
let player: TestPlayer;

async function signInAs(phone: string, role: UserRole) {
  const account = await signIn(server, phone);
  server.give(account, { role });
  return account;
}

beforeAll(async () => {
  server = await startTestServer();
  admin = await signInAs('+989210000001', 'admin');
  observer = await signInAs('+989210000002', 'observer');
  player = await signInAs('+989210000003', 'normal');
});
afterAll(() => server.close());

const settings = async () => (await call<Record<string, unknown>>(server, 'GET', '/settings')).body;

test('administrators close the app, announce and release; nobody else does', async () => {
  const closure = { enabled: true, message: 'به‌زودی برمی‌گردیم' };
  for (const other of [observer, player]) {
    expect((await other.call('PATCH', '/admin/lockdown', closure)).status).toBe(403);
    expect((await other.call('GET', '/admin/release')).status).toBe(403);
  }
  expect((await admin.call('PATCH', '/admin/lockdown', closure)).body).toEqual(closure);
  const news = { enabled: true, message: 'مسابقهٔ جمعه' };
  expect((await admin.call('PATCH', '/admin/announcement', news)).body).toEqual(news);
  const release = { version: '3.0.0', changelog: ['بهتر شد'], softUpdateEnabled: true };
  expect((await admin.call('PATCH', '/admin/release', release)).body).toEqual(release);
  // The release fields lie at the top level of the answer, while closure and announcement each
  // have a key of their own.
  expect(await settings()).toEqual({
    ...release,
    lockdown: closure,
    announcement: news,
  });

  // The blank message is refused because it is trimmed to nothing while the announcement saved
  // above is still enabled. The empty limits body fails because its one field is required.
  const refused: [string, object][] = [
    ['lockdown', { enabled: 'yes' }],
    ['announcement', { message: 'x'.repeat(501) }],
    ['announcement', { message: ' ' }],
    ['release', { version: '' }],
    ['release', { version: 'x'.repeat(33) }],
    ['release', { changelog: Array(41).fill('x') }],
    ['release', { changelog: ['x'.repeat(201)] }],
    ['game-limits', { freeDailyGameLimit: -1 }],
    ['game-limits', { freeDailyGameLimit: 2.5 }],
    ['game-limits', { freeDailyGameLimit: 100_001 }],
    ['game-limits', {}],
  ];
  for (const [name, body] of refused)
    expect((await admin.call('PATCH', `/admin/${name}`, body)).status).toBe(400);
  expect(await settings()).toMatchObject(release);
});

test('a chat ban and a timeout last until a moment in Tehran', async () => {
  const socket = player.connect();
  await new Promise<void>((resolve) => socket.once('connect', resolve));
  const told = () => new Promise((resolve) => socket.once('room:chat-ban-changed', resolve));
  const path = `/admin/users/${player.id}/chat-ban`;
  const until = { untilDate: '۱۵۰۰/۰۱/۰۱', untilTime: '06:31', reason: 'توهین' };
  // The first day of the Persian year 1500 is 21 March 2121, and Tehran is 3:30 ahead of UTC, so
  // 06:31 there is 03:01Z.
  const chatBanUntil = '2121-03-21T03:01:00.000Z';

  // The listener must be in place before the request, as `once` misses an event that came earlier.
  const banned = told();
  expect((await observer.call('POST', path, until)).body).toEqual({ timeoutUntil: chatBanUntil });
  expect(await banned).toEqual({ chatBanUntil });
  expect((await player.call('GET', '/auth/me')).body).toMatchObject({ chatBanUntil, timeoutUntil: null });
  expect((await observer.call('GET', path)).body).toEqual({
    active: true,
    timeoutUntil: chatBanUntil,
    timeoutReason: 'توهین',
  });
  const lifted = told();
  await observer.call('DELETE', path);
  expect(await lifted).toEqual({ chatBanUntil: null });
  socket.close();

  // Month 13 does not exist and 1400/01/01 is in the past, yet both get the same message. `24:00`
  // has the right form but is out of range, so its message differs from that for `now`.
  const refused: [object, string][] = [
    [{ ...until, untilDate: '1500/13/01' }, 'Date/time is invalid'],
    [{ ...until, untilDate: '1400/01/01' }, 'Date/time is invalid'],
    [{ ...until, untilTime: 'now' }, 'Time must be in HH:mm format'],
    [{ ...until, untilTime: '24:00' }, 'Time is invalid'],
  ];
  for (const [body, message] of refused) {
    expect((await observer.call('POST', `/admin/users/${player.id}/timeout`, body)).body).toEqual({
      message,
    });
  }
  expect((await player.call('POST', path, until)).status).toBe(403);
  expect((await observer.call('POST', `/admin/users/${admin.id}/timeout`, until)).status).toBe(403);
});
