/*
 * Checks the two file stores that staff can browse, and that no path leads out of them. A secret
 * file lies in a folder outside the server's data, and both stores hold links to it, one to the
 * file and one to its folder. The helpers call the same routes for either store, with the store's
 * name as prefix. Where something must not happen, the tests look at the disk or the store as well
 * as at the status.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { MediaListing } from '#rules/records/staffServer.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

const outside = mkdtempSync(join(tmpdir(), 'nuvaro-outside-'));
const secret = join(outside, 'secret.txt');
let server: TestServer;
let admin: TestPlayer;
let observer: TestPlayer;
let player: TestPlayer;
/** Roots of both stores, by the prefix of their calls. */
let roots: { fs: string; ftp: string };
const stores = ['fs', 'ftp'] as const;

beforeAll(async () => {
  server = await startTestServer();
  admin = await signIn(server, '+989180000001', 'مدیر');
  observer = await signIn(server, '+989180000002', 'ناظر');
  player = await signIn(server, '+989180000003');
  server.give(admin, { role: 'admin' });
  server.give(observer, { role: 'observer' });
  // The folders exist only once the server has started, so the links are made after that.
  const { dataFolder } = server.context.options;
  roots = { fs: join(dataFolder, 'files'), ftp: join(dataFolder, 'uploads') };
  writeFileSync(secret, 'secret');
  for (const store of stores) {
    mkdirSync(join(roots[store], 'notes'));
    symlinkSync(secret, join(roots[store], 'linked.txt'));
    symlinkSync(outside, join(roots[store], 'linked'));
  }
});
beforeEach(() => {
  // Written anew each time, because some tests delete it.
  for (const store of stores) writeFileSync(join(roots[store], 'notes', 'day 1.txt'), 'hello');
});
afterAll(async () => {
  await server.close();
  rmSync(outside, { recursive: true });
});

/**
 * The path goes into the address as it is, so callers encode it where needed.
 */
const browse = (who: TestPlayer, store: 'fs' | 'ftp', path: string) =>
  who.call<MediaListing>('GET', `/admin/system/${store}-browse?path=${path}`);
const remove = (who: TestPlayer, store: 'fs' | 'ftp', path: string) =>
  who.call('POST', `/admin/system/${store}-delete`, { path });
/**
 * A plain fetch gives the whole response, so that tests can read headers and text.
 */
const read = (who: TestPlayer, path: string) =>
  fetch(`${server.url}/api/admin/system/fs-content?path=${path}`, {
    headers: { Authorization: `Bearer ${who.token}`, 'x-pop': who.device.prove() },
  });

// Besides ways out of the folder, the list has other spellings of a file that does exist, such as
// 'notes//day 1.txt': only the plain spelling of a path counts. The %j in the title prints zero
// bytes visibly.
test.each([
  '..',
  '../nuvaro.sqlite',
  'notes/../../nuvaro.sqlite',
  './notes/day 1.txt',
  'notes//day 1.txt',
  'notes/',
  '/',
  '/etc/passwd',
  '//etc/passwd',
  secret,
  `file://${secret}`,
  '..\\nuvaro.sqlite',
  'notes\\..\\..\\nuvaro.sqlite',
  'C:\\Windows\\win.ini',
  'C:/Windows/win.ini',
  '\\\\host\\share',
  '%2e%2e/nuvaro.sqlite',
  '..%2fnuvaro.sqlite',
  '%252e%252e%252fnuvaro.sqlite',
  '\u2025/nuvaro.sqlite',
  '．．/nuvaro.sqlite',
  'notes/day 1.txt\0.png',
  '\0',
  'linked.txt',
  'linked',
  'linked/secret.txt',
  'notes/../linked/secret.txt',
  'x'.repeat(5000),
  `${'x/'.repeat(3000)}x`,
])('%j leads nowhere', async (path) => {
  // Encoded once, so that the server gets exactly the listed text after decoding: '%2e%2e' travels
  // as '%252e%252e' and arrives as '%2e%2e'. Deleting sends the path in the body and needs no
  // encoding.
  const written = encodeURIComponent(path);
  const statuses = [
    (await read(admin, written)).status,
    (await fetch(`${server.url}/uploads/Nuvaro/${written}`)).status,
  ];
  for (const store of stores) {
    statuses.push((await browse(admin, store, written)).status, (await remove(admin, store, path)).status);
  }
  // Status 414 is for the overlong paths, which may be too much for an address.
  for (const status of statuses) expect([400, 404, 414]).toContain(status);
  // Deleting was tried as well, so the files must still be there.
  expect(readFileSync(secret, 'utf8')).toBe('secret');
  expect(existsSync(join(server.context.options.dataFolder, 'nuvaro.sqlite'))).toBe(true);
});

test('a folder that became a link after it was listed is not followed', async () => {
  const inside = join(roots.fs, 'shared');
  mkdirSync(inside);
  // The file has the same name as the one outside, so following the link would find something, and
  // a 404 proves that it was not followed.
  writeFileSync(join(inside, 'secret.txt'), 'mine');
  expect((await browse(admin, 'fs', 'shared')).body.entries).toHaveLength(1);
  renameSync(inside, join(roots.fs, 'old'));
  symlinkSync(outside, inside);
  expect((await read(admin, 'shared/secret.txt')).status).toBe(404);
  expect((await remove(admin, 'fs', 'shared/secret.txt')).status).toBe(404);
  expect((await browse(admin, 'fs', 'shared')).status).toBe(404);
  expect(readFileSync(secret, 'utf8')).toBe('secret');
});

test('staff list, read and delete single files; players do not', async () => {
  for (const store of stores) {
    const { body } = await browse(observer, store, 'notes');
    expect(body).toMatchObject({ path: 'notes', entries: [{ name: 'day 1.txt', type: 'file', size: 5 }] });
    expect((await browse(admin, store, '')).body.entries.map(({ name }) => name)).not.toContain('linked');
    expect((await browse(player, store, '')).status).toBe(403);
    expect((await remove(player, store, 'notes/day 1.txt')).status).toBe(403);
    // Only single files can be deleted, neither a folder nor the root.
    expect((await remove(admin, store, 'notes')).status).toBe(400);
    expect((await remove(admin, store, '')).status).toBe(400);
  }
  expect(await (await read(observer, 'notes/day%201.txt')).text()).toBe('hello');
  const { entries } = (await browse(observer, 'ftp', 'notes')).body;
  // Fetched without a token: uploaded files are open to anybody who has their address.
  expect(await (await fetch(entries[0]?.url ?? '')).text()).toBe('hello');
  for (const store of stores) {
    expect((await remove(observer, store, 'notes/day 1.txt')).status).toBe(200);
    expect((await browse(observer, store, 'notes')).body.entries).toEqual([]);
  }
});

// Besides types that a browser would run, there is a name without an ending, and one whose ending
// is a property that every plain JavaScript object inherits, so a careless lookup in a table of
// types would find something.
test.each([
  'page.html',
  'drawing.svg',
  'page.xhtml',
  'feed.xml',
  'code.js',
  'style.css',
  'noext',
  'a.constructor',
])('%s never runs as a page', async (name) => {
  for (const store of stores) writeFileSync(join(roots[store], name), '<script>alert(1)</script>');
  for (const answer of [await read(admin, name), await fetch(`${server.url}/uploads/Nuvaro/${name}`)]) {
    expect(answer.status).toBe(200);
    // Together these headers make a browser save the file instead of showing it, keep it from
    // guessing another type, and shut in whatever is opened anyway.
    expect(answer.headers.get('Content-Type')).toBe('application/octet-stream');
    expect(answer.headers.get('X-Content-Type-Options')).toBe('nosniff');
    expect(answer.headers.get('Content-Security-Policy')).toContain('sandbox');
  }
});

test('a deleted profile picture leaves the profile; those of administrators are safe from observers', async () => {
  const { store, uploads } = server.context;
  const picture = Buffer.from('GIF89a');
  // Saves a picture, puts it into the profile and returns the id of the upload, which is also its
  // path in the store.
  const owned = async ({ id }: TestPlayer) => {
    const avatarUrl = await uploads.save(picture, 'image', 'avatar', id);
    server.give({ id }, { avatarUrl });
    return uploads.find(avatarUrl)?.id ?? '';
  };
  const [ofPlayer, ofAdmin] = [await owned(player), await owned(admin)];
  // This picture is in no profile, so the listing must hold more entries than used ones.
  await uploads.save(picture, 'image', 'avatar', player.id);
  const { entries } = (await browse(observer, 'ftp', 'profile_upload')).body;
  const used = entries.filter(({ usedInProfile }) => usedInProfile).map(({ relativePath }) => relativePath);
  expect(used).toEqual(expect.arrayContaining([ofPlayer, ofAdmin]));
  expect(used.length).toBeLessThan(entries.length);

  expect((await remove(observer, 'ftp', ofAdmin)).status).toBe(403);
  expect((await remove(observer, 'ftp', ofPlayer)).status).toBe(200);
  // The profile, the record and the file must all be gone; one left over would point to nothing or
  // take up space.
  expect(store.users.get(player.id)?.avatarUrl).toBeNull();
  expect(store.uploads.get(ofPlayer)).toBeUndefined();
  expect(existsSync(join(roots.ftp, ofPlayer))).toBe(false);
  expect(store.users.get(admin.id)?.avatarUrl).toContain(ofAdmin);
});

test('a folder with thousands of pictures is listed quickly', async () => {
  mkdirSync(join(roots.ftp, 'many'));
  for (let index = 0; index < 5000; index += 1) writeFileSync(join(roots.ftp, 'many', `${index}.png`), '');
  const { entries } = (await browse(admin, 'ftp', 'many')).body;
  // The order is by number, 2 before 10, and not by letters. No time is measured; only the test
  // runner's own limit stops a slow listing.
  expect(entries.map(({ name }) => name)).toEqual(Array.from({ length: 5000 }, (_, index) => `${index}.png`));
});
