import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { get } from 'node:https';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, expect, test, vi } from 'vitest';
import type { UserRecord } from '#runtime/rules/records/user.ts';
import { findNetworkAddress } from './network.ts';
import { readOptions } from './options.ts';
import { signIn, startTestServer } from './testPlayer.ts';

const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-start-'));
afterAll(() => rmSync(dataFolder, { recursive: true }));

async function run(file: string, ...args: string[]) {
  const path = fileURLToPath(new URL(file, import.meta.url));
  const child = spawn(process.execPath, ['--import', 'tsx', path, ...args]);
  let text = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream.on('data', (part) => {
      text += part;
    });
  }
  const [code] = await once(child, 'close');
  return { code, text };
}

test('flags win over the environment, nonsense is explained', () => {
  const environment = {
    NUVARO_PORT: '5000',
    NUVARO_HOST: '127.0.0.1',
    NUVARO_PAGE: 'http://localhost:4000/x',
  };
  expect(readOptions(['--port', '6000', '--data', '/tmp/a'], environment)).toEqual({
    port: 6000,
    host: '127.0.0.1',
    dataFolder: '/tmp/a',
    page: 'http://localhost:4000',
    isProduction: false,
  });
  expect(() => readOptions(['--port', '80000'], {})).toThrow('--port needs a number up to 65535');
  expect(() => readOptions(['--page', 'localhost'], {})).toThrow('--page needs an origin');
  expect(() => readOptions(['--colour', 'red'], {})).toThrow('--colour');
});

test('one server a folder, one a port; an administrator is made while it runs', {
  timeout: 30_000,
}, async () => {
  const server = await startTestServer({ dataFolder });
  const flags = ['--port', String(server.port), '--host', '127.0.0.1', '--data'];
  expect(await run('main.ts', ...flags, dataFolder)).toEqual({
    code: 1,
    text: expect.stringMatching(/^Another server is running on/),
  });
  const otherFolder = join(dataFolder, 'other');
  expect(await run('main.ts', ...flags, otherFolder)).toEqual({
    code: 1,
    text: expect.stringMatching(/^Port \d+ is in use/),
  });

  const player = await signIn(server, '+989180000001', 'سارا');
  const roleOf = async () => (await player.call<UserRecord>('GET', '/auth/me')).body.role;
  expect(await run('makeAdmin.ts', '09180000002', '--data', dataFolder)).toMatchObject({ code: 1 });
  expect(await run('makeAdmin.ts', '0918 000 0001', '--data', dataFolder)).toMatchObject({ code: 0 });
  await vi.waitFor(async () => expect(await roleOf()).toBe('admin'), 5000);
  await server.close();

  const again = await startTestServer({ dataFolder });
  expect(again.context.store.users.get(player.id)?.role).toBe('admin');
  expect(again.context.store.users.count('role', 'bot')).toBe(40);
  await again.close();
});

test.skipIf(!findNetworkAddress())('phones come in over HTTPS on the same port', async () => {
  const server = await startTestServer({ host: '0.0.0.0' });
  expect((await fetch(`${server.url}/api/health`)).status).toBe(200);
  const address = {
    host: server.phoneAddress,
    port: server.port,
    path: '/api/health',
    rejectUnauthorized: false,
  };
  const status = await new Promise((resolve, reject) => {
    get(address, (answer) => {
      answer.resume();
      resolve(answer.statusCode);
    }).on('error', reject);
  });
  expect(status).toBe(200);
  await server.close();
});
