/*
 * Plays one scenario against a test server: a staff member's companion socket records every event
 * it hears while two players sign in and the first of them writes to support. Only the two
 * arrivals may show.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { supportUserId } from '#rules/sharedRules.ts';
import { createDevice, createPlayer, signIn, startTestServer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

test("a staff phone's message service hears of new members, not of other people's messages", async () => {
  const staff = await signIn(server, '+989170000001');
  // Comes before the socket connects, because openChannel picks the staff rooms once, at
  // connection.
  server.give(staff, { role: 'observer' });
  const device = createDevice();
  const { body } = await staff.call<{ companionToken: string }>('POST', '/auth/companion-device', {
    publicKeyJwk: device.publicKeyJwk,
  });
  const socket = createPlayer(server, { token: body.companionToken, user: staff }, device).connect();
  await new Promise<void>((resolve) => socket.once('connect', resolve));
  const heard: unknown[] = [];
  socket.onAny((event, payload) => heard.push([event, payload]));

  const member = await signIn(server, '+989170000002', 'سارا');
  const support = server.context.store.users.first('handle', supportUserId);
  expect((await member.call('POST', `/chat/${support?.id}/messages`, { message: 'کمک!' })).status).toBe(200);
  // Serves as an end marker: once this arrival is heard, an event for the message sent before it
  // would already be in the list and fail the exact comparison.
  await signIn(server, '+989170000003', 'رضا');
  await expect.poll(() => heard.length).toBeGreaterThan(1);
  expect(heard).toEqual([
    ['staff:new-member', { fullName: 'سارا' }],
    ['staff:new-member', { fullName: 'رضا' }],
  ]);
  socket.close();
});
