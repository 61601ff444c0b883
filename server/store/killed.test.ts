/*
 * Checks that a reply means the message is on disk. Twenty players write chat messages in parallel
 * until the server process is killed, and the ids it confirmed are then looked up in the database
 * file itself. Last, the server starts again and must still know a player who signed in before.
 */
import { expect, test } from 'vitest';
import { ServerProcess } from '../serverProcess.ts';
import { databasePath, openStore } from '../store.ts';
import { signIn, type TestPlayer } from '../testPlayer.ts';

const writers = 20;
const killAfter = 1000;

test('a server killed in the middle of many writes has lost none that it acknowledged', async () => {
  const server = await ServerProcess.start();
  const { dataFolder } = server;
  const players = await Promise.all(
    Array.from({ length: writers }, (_, index) => signIn(server, `+9891700000${10 + index}`)),
  );
  const support = openStore(databasePath(dataFolder));
  const supportId = support.users.first('handle', '100000000001')?.id;
  support.close();

  const acknowledged: string[] = [];
  async function write(player: TestPlayer) {
    for (;;) {
      const reply = await player
        .call<{ id: string }>('POST', `/chat/${supportId}/messages`, {
          message: `number ${acknowledged.length}`,
        })
        .catch(() => null);
      // A failed call means that the server is gone; this is the only normal way out of the loop.
      if (!reply) return;
      expect(reply.status).toBe(200);
      acknowledged.push(reply.body.id);
      // Not awaited, so other writers can still have requests under way when the process dies.
      if (acknowledged.length === killAfter) void server.kill();
    }
  }
  await Promise.all(players.map(write));
  // The kill above was not awaited; this one is, before the file is opened.
  await server.kill();

  expect(acknowledged.length).toBeGreaterThanOrEqual(killAfter);
  const store = openStore(databasePath(dataFolder));
  expect(acknowledged.filter((id) => !store.directMessages.get(id))).toEqual([]);
  store.close();

  await server.start();
  const [player] = players;
  if (!player) throw new Error('nobody signed in');
  expect((await player.call('GET', '/auth/me')).status).toBe(200);
  await server.close();
});
