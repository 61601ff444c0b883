import { request } from 'node:http';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

// A thousandth of the real allowances in bytes.
vi.mock('../allowance.ts', async (original) => {
  const { createAllowance } = await original<typeof import('../allowance.ts')>();
  const smaller: typeof createAllowance = ({ burst, perSecond }, now) =>
    createAllowance(
      burst > 1e6 ? { burst: burst / 1000, perSecond: perSecond / 1000 } : { burst, perSecond },
      now,
    );
  return { createAllowance: smaller };
});

let server: TestServer;
let sara: TestPlayer;
let reza: TestPlayer;
beforeAll(async () => {
  server = await startTestServer();
  [sara, reza] = [await signIn(server, '+989160000011'), await signIn(server, '+989160000012')];
});
afterAll(() => server.close());

const sound = new Blob([Buffer.concat([Buffer.from('ID3'), Buffer.alloc(100_000, 7)])]);

function upload(player: TestPlayer) {
  const form = new FormData();
  form.append('file', sound, 'a.mp3');
  return player.call('POST', '/uploads/chat-voice', form);
}

/** Announces a body of this many bytes, but never sends it. */
const announce = (player: TestPlayer, bytes: number) =>
  new Promise((resolve, reject) => {
    const headers = {
      Authorization: `Bearer ${player.token}`,
      'x-pop': player.device.prove(),
      'Content-Type': 'multipart/form-data; boundary=x',
      'Content-Length': bytes,
    };
    const sent = request(`${server.url}/api/uploads/chat-video`, { method: 'POST', headers }, (answer) => {
      resolve(answer.statusCode);
      sent.destroy();
    });
    sent.on('error', reject);
    sent.flushHeaders();
  });

test('each player has his own daily allowance, and what is beyond it is refused before it is read', async () => {
  const statuses: number[] = [];
  while (statuses.length < 20 && statuses.at(-1) !== 429) statuses.push((await upload(sara)).status);
  expect(statuses).toEqual([200, 200, 200, 429]);
  expect((await upload(reza)).status).toBe(200);
  expect(await announce(reza, 1_000_000)).toBe(429);
  expect(await announce(reza, 100_000_000)).toBe(413);
});
