/*
 * Tests how the server starts and stops: which options it reads, which starts it refuses, what the
 * scripts do to a data folder in use, and what becomes of open connections. Test servers run
 * inside the test process, while `main.ts`, `makeAdmin.ts` and `backUp.ts` run as child processes
 * and are judged by exit code and output. The tests that need a lasting folder share one temporary
 * folder, removed at the end; the backup test keeps to two folders of its own inside it.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { get } from 'node:https';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, expect, test } from 'vitest';
import type { UserRecord } from '#rules/records/user.ts';
import { findNetworkAddress, listen } from './network.ts';
import { readOptions } from './options.ts';
import { runTypeScript } from './serverProcess.ts';
import { pairKey } from './store/social.ts';
import { signIn, startTestServer } from './testPlayer.ts';

const dataFolder = mkdtempSync(join(tmpdir(), 'nuvaro-start-'));
afterAll(() => rmSync(dataFolder, { recursive: true }));

/**
 * Runs a script to its end and gives its exit code with both output streams in one text. A script
 * that fails does not reject, so callers have to check `code`.
 */
async function run(file: string, ...args: string[]) {
  const child = spawn(process.execPath, [...runTypeScript(file), ...args]);
  let text = '';
  for (const stream of [child.stdout, child.stderr]) {
    stream.on('data', (part) => {
      text += part;
    });
  }
  // `close` comes after the output streams have ended; `exit` could come while text is still on
  // its way.
  const [code] = await once(child, 'close');
  return { code, text };
}

test('flags win over the environment, nonsense is explained', () => {
  const environment = {
    NUVARO_PORT: '5000',
    NUVARO_HOST: '127.0.0.1',
    NUVARO_PAGE: 'http://localhost:4000/x',
    NUVARO_PROXY: '10.0.0.2,::1',
  };
  // The port is in both places and the flag wins, 6000 over 5000. The page loses its path and the
  // proxies are split at the comma. Neither source names `callsPerSecond` or `isProduction`, so
  // those show the defaults.
  expect(readOptions(['--port', '6000', '--data', '/tmp/a', '--codes', '50'], environment)).toEqual({
    port: 6000,
    host: '127.0.0.1',
    codesPerHour: 50,
    callsPerSecond: 20,
    proxies: ['10.0.0.2', '::1'],
    dataFolder: '/tmp/a',
    page: 'http://localhost:4000',
    isProduction: false,
  });
  expect(() => readOptions(['--port', '80000'], {})).toThrow('--port needs a number up to 65535');
  expect(() => readOptions(['--page', 'localhost'], {})).toThrow('--page needs an origin');
  expect(() => readOptions(['--colour', 'red'], {})).toThrow('--colour');
});

test('one server a folder, one a port, and none on a file; an administrator is made while it runs', async () => {
  const server = await startTestServer({ dataFolder });
  // All three attempts ask for the port in use, but only the one with a free folder gets as far as
  // complaining about it: the folder is claimed first.
  const flags = ['--port', String(server.port), '--host', '127.0.0.1', '--data'];
  const attempts = ['.', 'running.lock', 'other'].map((name) =>
    run('main.ts', ...flags, join(dataFolder, name)),
  );
  expect(await Promise.all(attempts)).toEqual([
    { code: 1, text: expect.stringMatching(/^Another server is running on/) },
    { code: 1, text: expect.stringMatching(/^The data folder \S+running.lock cannot be written.*\n$/) },
    { code: 1, text: expect.stringMatching(/^Port \d+ is in use/) },
  ]);

  const player = await signIn(server, '+989180000001', 'سارا');
  const roleOf = async () => (await player.call<UserRecord>('GET', '/auth/me')).body.role;
  // The first number has no account, so its grant fails. The second is the player's +989180000001
  // in national form, with spaces.
  const grants = ['09180000002', '0918 000 0001'].map((phone) =>
    run('makeAdmin.ts', phone, '--data', dataFolder),
  );
  expect(await Promise.all(grants)).toMatchObject([{ code: 1 }, { code: 0 }]);
  // Polled, because the script is another process and the running server takes up the grant a
  // little later.
  await expect.poll(roleOf).toBe('admin');
  await server.close();

  // A second start on the same folder shows that the role was stored and not just held in memory.
  const again = await startTestServer({ dataFolder });
  expect(again.context.store.users.get(player.id)?.role).toBe('admin');
  expect(again.context.store.users.count('role', 'bot')).toBe(40);
  await again.close();
});

test('a backup made while people write has all that was there before, and can be started', async () => {
  const [from, to] = ['busy', 'copy'].map((name) => join(dataFolder, name)) as [string, string];
  const server = await startTestServer({ dataFolder: from });
  const [sara, reza] = await Promise.all([
    signIn(server, '+989180000003', 'سارا'),
    signIn(server, '+989180000004', 'رضا'),
  ]);
  const userIds: [string, string] = [sara.id, reza.id];
  // Put straight into the store, which spares the test a friend request and its answer.
  server.context.store.friendships.put({ id: pairKey(...userIds), userIds, createdAt: '2026-01-01' });
  const picture = await sharp({ create: { width: 9, height: 9, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
  const sent: string[] = [];
  let isWriting = true;
  // Each round uploads a picture and then sends it, so both files and records change during the
  // backup. An id is added only after the server has answered, so `sent` names no message that is
  // still under way.
  async function write() {
    while (isWriting) {
      const form = new FormData();
      form.set('file', new File([new Uint8Array(picture)], 'a.png'));
      const { body } = await sara.call<{ url: string }>('POST', '/uploads/chat-image', form);
      const message = await sara.call<{ id: string }>('POST', `/chat/${reza.id}/messages`, {
        message: `[CHAT_IMAGE:${body.url}]`,
      });
      expect(message.status).toBe(200);
      sent.push(message.body.id);
    }
  }
  const writing = write();
  // Gives the backup something to lose before it begins.
  await expect.poll(() => sent.length).toBeGreaterThan(5);
  // A copy, as `sent` goes on growing. Only these messages must be in the backup; later ones may
  // or may not be.
  const before = [...sent];
  const backUp = () => run('backUp.ts', to, '--data', from);
  expect(await backUp()).toEqual({ code: 0, text: `Backed up to ${to}.\n` });
  // Shows that writing went on while the script ran; otherwise the test would prove nothing about
  // a busy server.
  expect(sent.length).toBeGreaterThan(before.length);
  isWriting = false;
  await writing;
  // The target now exists, so a second backup is refused and the first stays.
  expect((await backUp()).text).toMatch(/exists already/);
  await server.close();

  const { context, close } = await startTestServer({ dataFolder: to });
  const { store, uploads } = context;
  // Compared with an empty list rather than counted, so that a failure names the missing ids.
  expect(before.filter((id) => !store.directMessages.get(id))).toEqual([]);
  const files = [...store.uploads.all()].map(uploads.fileOf);
  // Each message had an upload of its own, so there are at least as many files as messages in
  // `before`.
  expect(files.length).toBeGreaterThanOrEqual(before.length);
  expect(files.filter((path) => !existsSync(path))).toEqual([]);
  await close();
});

test('a server that has stopped leaves no connection open', async () => {
  const server = await startTestServer();
  // Without a listener for `error`, a connection reset by the stopping server would throw.
  const line = connect(server.port, '127.0.0.1').on('error', () => {});
  // HTTP/1.1 keeps the connection open after the answer, so it is idle but alive when the server
  // stops.
  line.write('GET /api/health HTTP/1.1\r\nHost: localhost\r\n\r\n');
  await once(line, 'data');
  // Listened for before the stop, as the event can come during `close` and would then be missed.
  const ended = once(line, 'close');
  await server.close();
  await ended;
});

test('who sends half a request header is not connected for good', async () => {
  // Node looks for late headers only at intervals, so both the limit and the interval are
  // shortened to keep the test quick.
  const quick = createServer({ headersTimeout: 50, connectionsCheckingInterval: 20 });
  const listener = await listen(quick, { host: '127.0.0.1', port: 0 }, null);
  const line = connect(listener.port, '127.0.0.1').on('error', () => {});
  // The header lacks its closing blank line. `resume` discards any answer, as unread data would
  // hold back `close`.
  line.resume().write('GET /api/health HTTP/1.1\r\nHost: loc');
  await once(line, 'close');
  quick.close();
  listener.close();
});

test.skipIf(!findNetworkAddress())('phones come in over HTTPS on the same port', async () => {
  const server = await startTestServer({ host: '0.0.0.0' });
  expect((await fetch(`${server.url}/api/health`)).status).toBe(200);
  // The certificate is self-signed, so this request has to do without its verification.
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

  // Plain HTTP to the network address is sent on to HTTPS with path and query kept. `manual` stops
  // `fetch` from following, so the 302 itself can be checked.
  const typed = await fetch(`http://${server.phoneAddress}:${server.port}/games?a=b`, { redirect: 'manual' });
  expect(typed.status).toBe(302);
  expect(typed.headers.get('location')).toBe(`https://${server.phoneAddress}:${server.port}/games?a=b`);
  // The same page through `server.url` is answered at once, without being sent on.
  expect((await fetch(`${server.url}/games`, { redirect: 'manual' })).status).toBe(200);
  await server.close();
});
