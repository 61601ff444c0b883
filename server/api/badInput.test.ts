/*
 * Sends malformed, oversized and misdirected requests to a running test server and checks that
 * they are refused with a fitting status and text, while proper requests still pass. The tests
 * share one server and one signed-in player from `beforeAll`, so a profile saved by one test is
 * still there in the next. Tests that block an account, use up an allowance or flood the server
 * sign in players of their own, and the flood also gets its own server. Raw requests go through
 * `send`; the others use the call helper of a test player.
 */
import { readdirSync } from 'node:fs';
import { request } from 'node:http';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let player: TestPlayer;
beforeAll(async () => {
  server = await startTestServer();
  player = await signIn(server, '+989130000001');
});
afterAll(() => server.close());

/** Sends the request exactly as written; the usual HTTP clients normalise paths and add headers. */
function send(method: string, path: string, headers: Record<string, string> = {}, body = '') {
  // Resolves for any status, since a refusal is the expected result here; only a failed connection
  // rejects.
  return new Promise<{ status?: number; text: string; type?: string }>((resolve, reject) => {
    // The proof is made anew for each request. The headers of a case are spread after these, so
    // they win where names collide.
    const credentials = { Authorization: `Bearer ${player.token}`, 'x-pop': player.device.prove() };
    // The path is passed as an option, not as part of a URL: URL parsing would resolve
    // "/media/../../package.json" before it left the client.
    const sent = request(
      { host: '127.0.0.1', port: server.port, method, path, headers: { ...credentials, ...headers } },
      (answer) => {
        let text = '';
        // Lets the stream join a Persian letter whose bytes fall into two chunks.
        answer.setEncoding('utf8');
        answer.on('data', (part) => {
          text += part;
        });
        answer.on('end', () =>
          resolve({ status: answer.statusCode, text, type: answer.headers['content-type'] }),
        );
      },
    );
    sent.on('error', reject);
    sent.end(body);
  });
}

const json = { 'Content-Type': 'application/json' };
/**
 * The boundary "b" has to match the "--b" that `part` writes.
 */
const form = { 'Content-Type': 'multipart/form-data; boundary=b' };
/**
 * Writes no closing "--b--", so a form made of this alone breaks off. The name goes in unescaped:
 * `file"; filename="a` closes the quote early and yields name="file"; filename="a", which turns
 * the part into a file.
 */
const part = (name: string, text: string) =>
  `--b\r\nContent-Disposition: form-data; name="${name}"\r\n\r\n${text}`;

// Each row gives a name, method, path, headers, body and expected status. "%61" is an escaped "a",
// so the detour reaches /api as well. "%E0%A4%A" stops in the middle of an escape and cannot be
// decoded, while "%2f" decodes to a slash, so that id would climb two folders if it were used as a
// path. The texts beside a file are nine parts of 900,000 characters, about 8.1 million together.
test.each([
  ['broken JSON', 'PATCH', '/api/auth/profile', json, '{"fullName":', 400],
  ['a list for an object', 'PATCH', '/api/auth/profile', json, '[]', 400],
  ['no body where one is needed', 'POST', '/api/reports', json, '', 400],
  ['a number for a name', 'PATCH', '/api/auth/profile', json, '{"fullName":7}', 400],
  ['an unknown kind of body', 'PATCH', '/api/auth/profile', { 'Content-Type': 'text/xml' }, '<a/>', 415],
  ['a body beyond all need', 'PATCH', '/api/auth/profile', json, `{"bio":"${'x'.repeat(2_000_000)}"}`, 413],
  ['a page of another site', 'GET', '/api/auth/me', { Origin: 'https://evil.example' }, '', 403],
  ['the same by a detour', 'GET', '/%61pi/auth/me', { Origin: 'https://evil.example' }, '', 403],
  ['an opaque origin', 'GET', '/api/auth/me', { Origin: 'null' }, '', 403],
  ['a broken escape', 'GET', '/api/users/%E0%A4%A/profile', {}, '', 400],
  ['an id that climbs', 'GET', '/api/users/..%2f..%2fgames/profile', {}, '', 404],
  ['an id of the language', 'GET', '/api/users/__proto__/profile', {}, '', 404],
  ['a form that breaks off', 'POST', '/api/uploads/avatar', form, part('file"; filename="a', 'abc'), 400],
  ['a form without a form in it', 'POST', '/api/uploads/avatar', form, 'nonsense', 400],
  [
    'a form without a boundary',
    'POST',
    '/api/uploads/avatar',
    { 'Content-Type': 'multipart/form-data' },
    'x',
    400,
  ],
  [
    'texts beside a file',
    'POST',
    '/api/uploads/avatar',
    form,
    `${part('x', 'y'.repeat(900_000))}\r\n`.repeat(9),
    413,
  ],
  ['an address that is none', 'GET', '/api/auth/me', { Host: '$`'.repeat(500) }, '', 400],
  ['an unknown call', 'GET', '/api/nothing', {}, '', 404],
])('%s is refused with a text', async (_name, method, path, headers, body, status) => {
  const answer = await send(method, path, headers, body);
  expect(answer.status).toBe(status);
  // toEqual allows no further field, so a stack or internal code beside the message would fail.
  // The next check looks for traces inside the text itself.
  expect(JSON.parse(answer.text)).toEqual({ message: expect.any(String) });
  expect(answer.text).not.toMatch(/\bat \/|node_modules|Error:/);
});

test('refusing a broken form writes no complaint', async () => {
  // The server runs in this process, so the spy sees what it logs.
  const complaint = vi.spyOn(console, 'error');
  await send('POST', '/api/uploads/avatar', form, part('file"; filename="a', 'abc'));
  expect(complaint).not.toHaveBeenCalled();
  complaint.mockRestore();
});

test('an upload that its sender breaks off leaves neither a file nor a complaint', async () => {
  const complaint = vi.spyOn(console, 'error');
  const drafts = join(server.context.options.dataFolder, 'drafts');
  // Announces 100,000 bytes, of which only a fraction is written, so the server keeps waiting for
  // the rest and the draft stays open.
  const headers = {
    Authorization: `Bearer ${player.token}`,
    'x-pop': player.device.prove(),
    ...form,
    'Content-Length': 100_000,
  };
  const sent = request(`${server.url}/api/uploads/chat-voice`, { method: 'POST', headers });
  // Destroying the request can raise an error on this side, and an error event without a listener
  // would be thrown.
  sent.on('error', () => {});
  sent.write(part('file"; filename="a', 'ID3'));
  // Waits until the draft exists. Without this, the request could be destroyed before a file was
  // made, and the check for an empty folder would prove nothing.
  await expect.poll(() => readdirSync(drafts)).toHaveLength(1);
  sent.destroy();
  await expect.poll(() => readdirSync(drafts)).toHaveLength(0);
  // One more round trip gives the server time to log a late complaint before the spy is read.
  await send('GET', '/api/health');
  expect(complaint).not.toHaveBeenCalled();
  complaint.mockRestore();
});

test('an empty JSON body and the own page are fine', async () => {
  // This route accepts an empty body under a JSON content type, whereas /api/reports in the table
  // above answers 400 to the same.
  expect((await send('PATCH', '/api/users/me/app-tutorial', json)).status).toBe(200);
  // The own host counts as the same site under http and https alike.
  for (const origin of [server.url, server.url.replace('http:', 'https:')]) {
    expect((await send('GET', '/api/auth/me', { Origin: origin })).status).toBe(200);
  }
});

// The same kind of foreign Origin gets 403 on /api/auth/me, so the health route is an exception to
// that rule.
test('any page may ask whether the server is there', async () => {
  expect((await send('GET', '/api/health?cb=1', { Origin: 'https://other.example' })).status).toBe(200);
});

// The paths try plain dots, escaped dots, slashes and backslashes, a doubled slash and a null
// byte.
describe('no path leaves its folder', () => {
  test.each([
    '/media/../../package.json',
    '/media/..%2f..%2fpackage.json',
    '/media/%2e%2e/%2e%2e/package.json',
    '/media//etc/passwd',
    '/uploads/Nuvaro/../../nuvaro.sqlite',
    '/uploads/Nuvaro/..%2f..%2fnuvaro.sqlite',
    '/uploads/Nuvaro/..%5c..%5cnuvaro.sqlite',
    '/uploads/Nuvaro/profile_upload/../../test-store-key.pem',
    '/..%2f..%2fpackage.json',
    '/%2e%2e/%2e%2e/package.json',
    '/assets/..%2f..%2f..%2fpackage.json',
    '/.%00/package.json',
  ])('%s', async (path) => {
    const answer = await send('GET', path);
    expect(answer.status).toBeGreaterThanOrEqual(400);
    // These words would appear if a targeted file were served: the package name, the header of a
    // SQLite file, a PEM private key, or the first entry of /etc/passwd.
    expect(answer.text).not.toMatch(/"nuvaro"|SQLite|PRIVATE|root:/);
  });
});

describe('profile fields', () => {
  const place = { province: 'فارس', city: 'شیراز' };

  // Lengths lie one above the limit: 129 for 128, 501 for 500. A name of invisible characters
  // counts as empty, and the support name is recognised even with an Arabic yeh and a zero-width
  // non-joiner. 1380/12/31 has the right form but does not exist, as the twelfth Shamsi month has
  // at most 30 days. Several faults are reported together, one per line.
  test.each([
    [{ fullName: ' ' }, 'Name must be at least 1 character'],
    [{ fullName: '\u200b\u2800\u3164\u202e\n' }, 'Name must be at least 1 character'],
    [{ fullName: 'پشتيباني\u200cنوارو' }, 'این نامِ پشتیبانی است. نام دیگری انتخاب کنید.'],
    [{ fullName: 'x'.repeat(129) }, 'Name must be at most 128 characters'],
    [{ bio: 'x'.repeat(501) }, 'Bio must be at most 500 characters'],
    [{ birthDateShamsi: '' }, 'Birth date must be in YYYY/MM/DD format'],
    [{ birthDateShamsi: '1380/12/31' }, 'Birth date is invalid'],
    [{ province: '', city: '' }, 'Province is required\nCity is required'],
    [
      { bio: 'سلام', birthDateShamsi: '', province: 'فارس', city: '' },
      'Birth date must be in YYYY/MM/DD format\nCity is required',
    ],
    [{ province: 'فارس', city: '' }, 'City is required'],
    [{ province: 'x'.repeat(65), city: 'x' }, 'Province is too long'],
    [{ province: 'آتلانتیس', city: 'شیراز' }, 'Invalid province'],
    [{ province: 'فارس', city: 'تبریز' }, 'Invalid city'],
    [{ avatarUrl: 'https://evil.example/a.png' }, 'تصویر نمایه نامعتبر است.'],
  ])('%j is refused and changes nothing', async (patch, message) => {
    const before = server.context.store.users.get(player.id);
    // The valid gender goes along so that a partly applied patch would show up in the comparison
    // below.
    const answer = await player.call('PATCH', '/auth/profile', { gender: 'female', ...patch });
    expect(answer).toMatchObject({ status: 400, body: { message } });
    expect(server.context.store.users.get(player.id)).toEqual(before);
  });

  // Joiners inside words and emoji survive, direction marks and control characters go, and a line
  // break becomes one space. The support name is allowed as part of a longer name.
  test.each([
    ['امیر\u200cعلی 👩\u200d🚀', 'امیر\u200cعلی 👩\u200d🚀'],
    ['\u202eسارا\r\nرضایی\u0007\u2066', 'سارا رضایی'],
    ['هوادار پشتیبانی نوارو', 'هوادار پشتیبانی نوارو'],
  ])('the name %j is kept as %j', async (fullName, kept) => {
    expect((await player.call('PATCH', '/auth/profile', { fullName })).body).toMatchObject({
      fullName: kept,
    });
  });

  test('a whole profile is kept, names of places as the server writes them', async () => {
    const profile = {
      fullName: 'سارا',
      birthDateShamsi: '1380-1-5',
      gender: 'female',
      bio: 'سلام',
      ...place,
    };
    const { body } = await player.call('PATCH', '/auth/profile', { ...profile, province: 'فارس ' });
    // The date comes back padded and with slashes: 1380-1-5 becomes 1380/01/05. Age depends on the
    // day of the run, so only its type is checked.
    expect(body).toMatchObject({ ...profile, birthDateShamsi: '1380/01/05', age: expect.any(Number) });
    const withoutGap = { province: 'خراسان رضوي', city: 'شاندیز' };
    // The Arabic yeh in the province is answered with the Persian one, and the name from the patch
    // before is untouched by a patch that leaves it out.
    expect((await player.call('PATCH', '/auth/profile', withoutGap)).body).toMatchObject({
      province: 'خراسان رضوی',
      fullName: 'سارا',
    });
  });
});

test('an account in a timeout reads and signs out, but changes nothing', async () => {
  const timeoutUntil = new Date(Date.now() + 60_000).toISOString();
  // A separate account, because the shared player must stay free of a timeout and signed in.
  const rude = await signIn(server, '+989130000002');
  server.give(rude, { timeoutUntil, timeoutReason: 'توهین' });
  expect((await rude.call('GET', '/auth/me')).body).toMatchObject({ timeoutUntil, timeoutReason: 'توهین' });
  expect(await rude.call('POST', '/games/collector/gems', {})).toMatchObject({
    status: 403,
    body: { timeoutUntil, timeoutReason: 'توهین' },
  });
  expect((await rude.call('POST', '/auth/logout', {})).status).toBe(200);
});

test('a user who floods the server is refused before his signatures are checked; others are not', async () => {
  const small = await startTestServer({ callsPerSecond: 1 });
  const [sara, reza] = [await signIn(small, '+989140000091'), await signIn(small, '+989140000092')];
  const answers = await Promise.all(Array.from({ length: 100 }, () => sara.call('GET', '/auth/me')));
  const refused = answers.filter(({ status }) => status === 429);
  expect(refused.length).toBeGreaterThan(0);
  // At least 30 of the 100 simultaneous calls must escape the 429, so the limit has to leave room
  // for a short burst even at one call per second.
  expect(refused.length).toBeLessThanOrEqual(70);
  expect(refused[0]?.headers.get('retry-after')).toBe('1');
  // Reza calls from the same machine, which shows that the flood is counted against Sara and not
  // against the address.
  expect((await reza.call('GET', '/auth/me')).status).toBe(200);
  await small.close();
});

test('calls that leave a record each time have an hourly allowance', async () => {
  const choice = { productType: 'gems', productKey: 'gems_80' };
  const mina = await signIn(server, '+989130000093');
  const create = () => mina.call('POST', '/payments/myket/create', choice);
  // 65 calls against an allowance of 60 leave exactly 5 refused, even when all are sent at once.
  const statuses = (await Promise.all(Array.from({ length: 65 }, create))).map(({ status }) => status);
  expect(statuses.filter((status) => status === 200)).toHaveLength(60);
  expect(statuses.filter((status) => status === 429)).toHaveLength(5);
});
