/*
 * Checks the server metrics and the connectivity probe over HTTP against a running test server.
 * One administrator, who has stored an AI key, makes the calls for all the tests. The figures are
 * compared with those of the system's own tools, and the key must not show up anywhere in the
 * answer.
 */
import { execFileSync } from 'node:child_process';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ConnectivityProbeResult, SystemMetrics } from '#rules/records/staffServer.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let admin: TestPlayer;
const apiKey = 'sk-secret-of-this-test';

beforeAll(async () => {
  server = await startTestServer({ trouble: { api: 1, downloads: 300 } });
  admin = await signIn(server, '+989210000011');
  server.give(admin, { role: 'admin' });
  await admin.call('PATCH', '/admin/ai-settings', { apiKey });
});
afterAll(() => server.close());

const readMetrics = async (query = '') =>
  (await admin.call<SystemMetrics>('GET', `/admin/system/metrics${query}`)).body;

test.runIf(process.platform === 'linux')('measures what the system itself measures', async () => {
  const { disk, memory } = await readMetrics();
  // The first line of df is a heading, so the figures are in the second. The source column turns
  // into NaN and is skipped.
  const [, size, used] =
    execFileSync('df', ['-B1', '--output=source,size,used', disk?.path ?? ''], {
      encoding: 'utf8',
    })
      .trim()
      .split('\n')[1]
      ?.split(/\s+/)
      .map(Number) ?? [];
  const total = Number(/^Mem:\s+(\d+)/m.exec(execFileSync('free', ['-b'], { encoding: 'utf8' }))?.[1]);
  expect(disk?.totalBytes).toBe(size);
  // The disk may be written to between the two readings, so the used bytes may differ by 2% of its
  // size.
  expect(Math.abs((disk?.usedBytes ?? 0) - Number(used))).toBeLessThan(Number(size) * 0.02);
  expect(memory.totalBytes).toBe(total);
});

test('leaves out the uploads when asked to, and every secret always', async () => {
  const [whole, polled] = [await readMetrics(), await readMetrics('?includeFtp=0')];
  expect(whole.ftp).toMatchObject({ available: true, path: 'Nuvaro' });
  expect(polled.ftp).toBeUndefined();
  const checks = new Map(whole.ops?.checks.map(({ key, status }) => [key, status]));
  expect(checks.get('ai-key')).toBe('ok');
  // Without the first three characters, "sk-", the search also finds a key that is shown without
  // its prefix.
  expect(JSON.stringify(whole)).not.toContain(apiKey.slice(3));
});

test('measures a slow download host apart from the slow answer about it', async () => {
  const probe = await admin.call<ConnectivityProbeResult>('GET', '/admin/system/connectivity-probe?cb=1');
  const { clientDownloadHostUrl, downloadHost } = probe.body;
  expect(downloadHost).toMatchObject({ ok: true, statusCode: 200, error: null });
  // One millisecond less than the 300 set above, because a timer can seem to fire slightly early.
  expect(downloadHost.durationMs).toBeGreaterThanOrEqual(299);
  expect((await fetch(clientDownloadHostUrl ?? '')).status).toBe(200);
});
