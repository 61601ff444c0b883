/*
 * Sends files to a running server over HTTP and checks what is stored, refused, shown small,
 * deleted and addressed to other players. One server and the player `sara` serve all tests, so
 * uploads pile up and tests compare with earlier counts instead of fixed ones. The broken and
 * oversized files are built by hand, as small as they can be while still reaching a limit.
 */
import fs from 'node:fs';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { type Reply, signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

let server: TestServer;
let sara: TestPlayer;
let picture: Buffer;
beforeAll(async () => {
  server = await startTestServer();
  sara = await signIn(server, '+989160000001');
  picture = await sharp({ create: { width: 300, height: 200, channels: 3, background: 'tomato' } })
    .jpeg()
    .toBuffer();
});
afterAll(() => server.close());

/** A GIF of 35 bytes that decodes to 20,000 by 20,000 pixels. */
const enormousPicture = Buffer.from(
  '474946383961204e204e800000000000ffffff2c00000000204e204e0002024401003b',
  'hex',
);
/**
 * One GIF image of a single pixel, in 15 bytes. Repeated 10,001 times it passes the limit of
 * 10,000 frames by one, in a file of about 150 KB.
 */
const frame = Buffer.from('2c0000000001000100000202440100', 'hex');
const endlessGif = Buffer.concat([
  Buffer.from('47494638396101000100800000000000ffffff', 'hex'),
  ...Array.from({ length: 10_001 }, () => frame),
]);
/**
 * Only the heads of frames, each with a length of zero. Counting them is enough to refuse the
 * file, so nothing here needs to be decodable.
 */
const endlessWebp = Buffer.from(`RIFF....WEBP${'ANMF\0\0\0\0'.repeat(10_001)}`, 'latin1');
/**
 * The first three bytes make it an MP3; the rest is filler that no test plays.
 */
const mp3 = Buffer.concat([Buffer.from('ID3'), Buffer.alloc(2000, 7)]);

/**
 * Sends as `sara`. The default name claims a JPEG whatever the bytes are, so a test that relies on
 * it also shows that the name does not decide the type.
 */
function upload(
  path: string,
  bytes: Uint8Array,
  name = 'file.jpg',
  field = 'file',
): Promise<Reply<{ url: string; message: string }>> {
  const form = new FormData();
  form.append(field, new Blob([new Uint8Array(bytes)]), name);
  return sara.call('POST', `/uploads/${path}`, form);
}

/**
 * `query` is appended behind the address and therefore has to begin with '&'.
 */
const shortAddress = (url: string, query = '') =>
  `${server.url}/api/uploads/image?url=${encodeURIComponent(url)}${query}`;

test('a chat file comes back as its bytes say, under an address of this server, in ranges too', async () => {
  // The name ends in .html, but the stored file gets .mp3 and its content type from the bytes.
  const { body } = await upload('chat-voice', mp3, 'evil.html');
  expect(body).toEqual({
    success: true,
    url: expect.stringMatching(new RegExp(`^${server.url}/uploads/Nuvaro/chat_upload/[0-9a-f]{32}\\.mp3$`)),
  });
  const whole = await fetch(body.url);
  expect(Buffer.from(await whole.arrayBuffer())).toEqual(mp3);
  expect(Object.fromEntries(whole.headers)).toMatchObject({
    'content-type': 'audio/mpeg',
    'x-content-type-options': 'nosniff',
    'access-control-allow-origin': '*',
  });
  // Both ends of a range are included, so 0-2 asks for three bytes.
  const part = await fetch(body.url, { headers: { Range: 'bytes=0-2' } });
  expect([part.status, await part.text()]).toEqual([206, 'ID3']);
});

test('a file that is deleted while it is asked for is missing, not a fault of the server', async () => {
  const { url } = (await upload('chat-voice', mp3)).body;
  const { createReadStream } = fs;
  vi.spyOn(fs, 'createReadStream').mockImplementationOnce((path, options) => {
    fs.rmSync(path);
    return createReadStream(path, options);
  });
  const answer = await fetch(url);
  expect([answer.status, await answer.json()]).toEqual([404, { message: 'این فایل یا پوشه وجود ندارد.' }]);
});

const drawing =
  '<?xml version="1.0"?>\n<svg xmlns="http://www.w3.org/2000/svg"><script>alert(1)</script></svg>';
const program = Buffer.concat([Buffer.from('MZ\x90\0'), Buffer.alloc(2000, 1)]);
const noScripts = 'فایل‌های SVG و HTML پذیرفته نمی‌شوند.';
const unknownType = 'این نوع فایل پشتیبانی نمی‌شود.';

test.each([
  [
    'a page named like a picture',
    'chat-image',
    Buffer.from('<html><script>alert(1)</script>'),
    400,
    noScripts,
  ],
  ['a drawing with a script', 'chat-image', Buffer.from(drawing), 400, noScripts],
  ['a program named like a picture', 'chat-image', program, 400, unknownType],
  ['a sound for a picture', 'chat-image', mp3, 400, unknownType],
  ['nothing', 'chat-image', Buffer.alloc(0), 400, unknownType],
  [
    'a picture that would fill a phone',
    'chat-image',
    enormousPicture,
    413,
    'این تصویر خیلی بزرگ است؛ تصویر کوچک‌تری انتخاب کنید.',
  ],
  ['a GIF without end', 'chat-image', endlessGif, 413, 'این تصویر خیلی بزرگ است؛ تصویر کوچک‌تری انتخاب کنید.'],
  [
    'a WebP animation without end',
    'avatar',
    endlessWebp,
    413,
    'این تصویر خیلی بزرگ است؛ تصویر کوچک‌تری انتخاب کنید.',
  ],
  [
    'too much sound',
    'chat-voice',
    Buffer.concat([mp3, Buffer.alloc(10 * 1024 * 1024)]),
    413,
    'حجم فایل نباید بیشتر از 10 مگابایت باشد.',
  ],
])('%s is refused, and says why', async (_name, path, bytes, status, message) => {
  // Compares counts before and after, as `sara` already owns files from other tests. A refused
  // file must leave no record behind.
  const countFiles = () => server.context.store.uploads.count('owner', sara.id);
  const files = countFiles();
  expect(await upload(path, bytes)).toMatchObject({ status, body: { message } });
  expect(countFiles()).toBe(files);
});

test('a drawing that takes minutes to draw is refused at once, and delays nobody', async () => {
  // Each group uses the one before it ten times: g1 draws 10 rectangles, g2 draws 100, and g9 a
  // thousand million, from a text of a few kilobytes.
  const levels = Array.from(
    { length: 9 },
    (_, level) => `<g id="g${level + 1}">${`<use href="#g${level}"/>`.repeat(10)}</g>`,
  );
  const bomb = `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect id="g0" width="1" height="1"/>${levels.join('')}</svg>`;
  const startedAt = performance.now();
  const uploads = Array.from({ length: 8 }, () => upload('avatar', Buffer.from(bomb)));
  // Asked while the eight uploads are under way, so a server busy with drawing would answer late
  // and exceed the time below.
  expect((await sara.call('GET', '/auth/me')).status).toBe(200);
  expect(new Set((await Promise.all(uploads)).map(({ status }) => status))).toEqual(new Set([400]));
  expect(performance.now() - startedAt).toBeLessThan(10_000);
});

test.each(['../../../evil.jpg', '/etc/passwd', 'a/b\\..\\c.html', '%2e%2e%2fx.jpg'])(
  'the file name %s has no effect',
  async (name) => {
    const { url } = (await upload('chat-image', picture, name)).body;
    // The address consists of 32 hexadecimal digits and an extension that follows the content, so
    // even the name ending in .html gives .jpg.
    expect(url).toMatch(new RegExp(`^${server.url}/uploads/Nuvaro/chat_upload/[0-9a-f]{32}\\.jpg$`));
    expect((await fetch(url)).status).toBe(200);
  },
);

test('a file in another field, or no form at all, is refused', async () => {
  expect((await upload('avatar', picture, 'a.jpg', 'other')).status).toBe(400);
  expect((await sara.call('POST', '/uploads/avatar', { file: 'x' })).status).toBe(400);
});

test('pictures are shown small, only those of this server', async () => {
  const { url } = (await upload('chat-image', picture)).body;
  const small = await fetch(shortAddress(url, '&w=90&h=90&q=60'));
  const { format, height, width } = await sharp(Buffer.from(await small.arrayBuffer())).metadata();
  // A side of 90 gets the next larger stored size, 160. The picture of 300 by 200 keeps its
  // proportions: 200 * 160 / 300 is 106.7, rounded to 107.
  expect([small.headers.get('content-type'), format, width, height]).toEqual([
    'image/webp',
    'webp',
    160,
    107,
  ]);
  const again = await fetch(shortAddress(url, '&w=90&h=90&q=60'), {
    headers: { 'If-None-Match': small.headers.get('etag') ?? '' },
  });
  expect(again.status).toBe(304);
  // Sizes and qualities out of range, or not numbers at all, still get a picture instead of an
  // error.
  const clamped = await fetch(shortAddress(url, '&w=99999&h=abc&q=0'));
  expect(clamped.status).toBe(200);

  const large = await fetch(shortAddress(url, '&w=720&h=720&q=80'));
  // Copies are never enlarged, so a picture 300 wide stays so in the size of 720.
  expect((await sharp(Buffer.from(await large.arrayBuffer())).metadata()).width).toBe(300);

  for (const address of ['http://127.0.0.1:1/x.png', 'file:///etc/passwd', '']) {
    const refused = await fetch(shortAddress(address));
    expect([refused.status, await refused.json()]).toEqual([
      404,
      { message: 'فقط تصویرهای خود نوارو نمایش داده می‌شوند.' },
    ]);
  }
  // The address travels encoded in the query, so `fetch` does not resolve the two dots and the
  // server has to deal with them.
  expect((await fetch(shortAddress(`${server.url}/uploads/Nuvaro/../nuvaro.sqlite`))).status).toBe(404);
});

test('a picture is unfolded once, however many sizes are asked for; an unreadable one comes as it is', async () => {
  // 6300 * 6300 is 39,690,000 pixels, just below the limit of 40,000,000. A single colour without
  // loss keeps the file itself small.
  const huge = await sharp({ create: { width: 6300, height: 6300, channels: 3, background: 'tomato' } })
    .webp({ lossless: true })
    .toBuffer();
  const { url } = (await upload('chat-image', huge)).body;
  // Widths run from 0 to 2030 and qualities from 10 to 39, all asked for at once. Only the stored
  // sizes 160 and 720 exist, hence two different tags among 30 answers.
  const sizes = Array.from({ length: 30 }, (_, index) => `&w=${index * 70}&h=9&q=${index + 10}`);
  const answers = await Promise.all(sizes.map((size) => fetch(shortAddress(url, size))));
  expect(new Set(answers.map(({ headers }) => headers.get('etag'))).size).toBe(2);

  // The first 20 bytes still mark it as a JPEG, so the upload is accepted, but there is no image
  // to decode.
  const broken = Buffer.concat([picture.subarray(0, 20), Buffer.alloc(50)]);
  const original = (await upload('chat-image', broken)).body.url;
  for (const size of ['&w=90', '&w=700']) {
    const answer = await fetch(shortAddress(original, size));
    expect(Buffer.from(await answer.arrayBuffer())).toEqual(broken);
    expect(answer.headers.get('x-content-type-options')).toBe('nosniff');
    // The original is sent in place of a copy, so it needs the same restricting headers as an
    // upload that is fetched directly.
    expect(answer.headers.get('content-security-policy')).toContain('sandbox');
  }
});

test("an avatar is its owner's: nobody else shows or deletes it, and deleted it is gone everywhere", async () => {
  const reza = await signIn(server, '+989160000002');
  const first = (await upload('avatar', picture)).body.url;
  const second = (await upload('avatar', picture)).body.url;
  // A profile holds several avatars as one text, separated by commas.
  const avatarUrl = `${first},${second}`;
  expect((await reza.call('PATCH', '/auth/profile', { avatarUrl })).status).toBe(400);
  expect((await sara.call('PATCH', '/auth/profile', { avatarUrl })).body).toMatchObject({ avatarUrl });
  expect((await reza.call('POST', '/uploads/avatar/delete', { url: first })).status).toBe(403);

  expect((await sara.call('POST', '/uploads/avatar/delete', { url: first })).status).toBe(200);
  // Deleting again succeeds as well, so a repeated request does no harm.
  expect((await sara.call('POST', '/uploads/avatar/delete', { url: first })).status).toBe(200);
  // Deletion also takes the address out of the profile and leaves the other one.
  expect((await sara.call('GET', '/auth/me')).body).toMatchObject({ avatarUrl: second });
  for (const method of ['GET', 'HEAD']) {
    expect((await fetch(first, { method })).status).toBe(404);
    // The small copy must go with its original, or a deleted face would remain visible here.
    expect((await fetch(shortAddress(first), { method })).status).toBe(404);
    expect((await fetch(second, { method })).status).toBe(200);
  }
});

test('each reader sees uploads under the address by which the server was reached', async () => {
  const { url } = (await upload('avatar', picture)).body;
  await sara.call('PATCH', '/auth/profile', { avatarUrl: url });
  // The same server under another host name; the answers should carry the name that the reader
  // used, not that of the uploader.
  const otherName = { ...server, url: `http://localhost:${server.port}` };
  const reza = await signIn(otherName, '+989160000003');
  const { body } = await reza.call<{ avatarUrl: string }>('GET', `/users/${sara.id}/profile`);
  expect(body.avatarUrl).toBe(url.replace('127.0.0.1', 'localhost'));

  await sara.call('POST', '/friends/requests', { receiverId: reza.id });
  const [request] = server.context.store.friendRequests.find('receiver', reza.id);
  await reza.call('POST', `/friends/requests/${request?.id}/accept`);
  const socket = reza.connect();
  // An event sent before the connection stands would be missed, and the test would wait for it in
  // vain.
  await new Promise<void>((resolve) => socket.once('connect', resolve));
  const heard = new Promise<{ message: string }>((resolve) =>
    socket.once('direct-chat:new-message', resolve),
  );
  await sara.call('POST', `/chat/${reza.id}/messages`, { message: `[CHAT_IMAGE:${url}]` });
  expect((await heard).message).toBe(`[CHAT_IMAGE:${body.avatarUrl}]`);
  socket.close();
});
