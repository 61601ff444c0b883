import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { startServerProcess } from '../serverProcess.ts';
import { databasePath, openStore } from '../store.ts';
import { createPlayer, signIn, type TestPlayer } from '../testPlayer.ts';

const writers = 20;
const killAfter = 1000;

test('a server killed in the middle of many writes has lost none that it acknowledged', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-killed-'));
  const { child, ...server } = await startServerProcess(dataFolder);
  const gone = new Promise((resolve) => child.once('exit', resolve));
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
      if (!reply) return;
      expect(reply.status).toBe(200);
      acknowledged.push(reply.body.id);
      if (acknowledged.length === killAfter) child.kill('SIGKILL');
    }
  }
  await Promise.all(players.map(write));
  await gone;

  expect(acknowledged.length).toBeGreaterThanOrEqual(killAfter);
  const store = openStore(databasePath(dataFolder));
  expect(acknowledged.filter((id) => !store.directMessages.get(id))).toEqual([]);
  store.close();

  const restarted = await startServerProcess(dataFolder);
  const [player] = players;
  if (!player) throw new Error('nobody signed in');
  const back = createPlayer(restarted, { token: player.token, user: { id: player.id } }, player.device);
  expect((await back.call('GET', '/auth/me')).status).toBe(200);
  restarted.child.kill('SIGTERM');
  await new Promise((resolve) => restarted.child.once('exit', resolve));
  rmSync(dataFolder, { recursive: true });
}, 60_000);
