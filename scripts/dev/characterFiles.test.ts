/*
 * Tests the request handler for character models over real HTTP, on a throwaway folder. Each test
 * gets new files, a new server and a save counter at zero, so the tests do not depend on each
 * other. Reading gives a model with its revision as the ETag, and saving must send that revision
 * back in `If-Match`; the tests follow this exchange and then break its rules one by one.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, request as httpRequest } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createCharacterFiles } from './characterFiles.ts';

const models = 'src/features/game/table-arena/download/3d-models';
let root: string;
let port: number;
let close: () => void;
let saves: number;

/** The smallest file that counts as a model, with one byte to tell them apart. */
function glb(mark: number): Buffer {
  // The mark fills all 24 bytes and the header then covers the first 12, so it remains in the last
  // 12.
  const bytes = Buffer.alloc(24, mark);
  bytes.write('glTF', 0, 'latin1');
  bytes.writeUInt32LE(2, 4);
  // The header states the whole length, which is how a file that was cut short can be recognised.
  bytes.writeUInt32LE(bytes.length, 8);
  return bytes;
}

beforeEach(async () => {
  root = mkdtempSync(join(tmpdir(), 'nuvaro-characters-'));
  mkdirSync(join(root, models, 'skins'), { recursive: true });
  writeFileSync(join(root, models, 'player.glb'), glb(1));
  writeFileSync(join(root, models, 'skins/fireman_rigged.glb'), glb(2));
  writeFileSync(join(root, models, 'gun.glb'), glb(3));
  saves = 0;
  // Counts the calls that report a save, so a test can also prove that there was none.
  const answer = createCharacterFiles(root, () => {
    saves += 1;
  });
  const server = createServer((request, response) => void answer(request, response));
  // Port 0 lets the system choose a free one, which is read back below.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  ({ port } = server.address() as AddressInfo);
  close = () => server.close();
});

afterEach(() => {
  close();
  rmSync(root, { recursive: true });
});

interface Answer {
  status: number;
  etag: string;
  body: Buffer;
}

/** `fetch` would normalise paths and refuse to set some headers. */
function ask(method: string, path: string, headers: Record<string, string> = {}, body?: Buffer) {
  return new Promise<Answer>((resolve, reject) => {
    const request = httpRequest({ port, host: '127.0.0.1', method, path, headers }, async (response) => {
      const parts: Buffer[] = [];
      for await (const part of response) parts.push(part);
      resolve({
        status: response.statusCode ?? 0,
        etag: response.headers.etag ?? '',
        body: Buffer.concat(parts),
      });
    });
    request.on('error', reject);
    request.end(body);
  });
}

const jsonOf = ({ body }: Answer) => JSON.parse(body.toString());

test('characters are listed, read, and saved one after another with a backup of each', async () => {
  // `player.glb` is listed as `default` and `fireman_rigged.glb` as `fireman`; `gun.glb` lies in
  // the same folder but is no character.
  expect(jsonOf(await ask('GET', '/'))).toEqual({ characters: ['default', 'fireman'] });
  const read = await ask('GET', '/fireman');
  expect(read.body).toEqual(glb(2));

  const first = jsonOf(await ask('PUT', '/fireman', { 'If-Match': read.etag }, glb(5)));
  // The backup holds the bytes from before the save, at a path relative to the root.
  expect(readFileSync(join(root, first.backup))).toEqual(glb(2));
  expect((await ask('GET', '/fireman')).etag).toBe(first.revision);
  // The revision from the first answer is enough for the next save, without reading the file
  // again.
  const second = jsonOf(await ask('PUT', '/fireman', { 'If-Match': first.revision }, glb(6)));
  expect(readFileSync(join(root, second.file))).toEqual(glb(6));
  expect(saves).toBe(2);
});

test('two pages that save the same revision at once do not overwrite each other', async () => {
  const { etag } = await ask('GET', '/default');
  const answers = await Promise.all(
    [7, 8].map((mark) => ask('PUT', '/default', { 'If-Match': etag }, glb(mark))),
  );
  // Either request may come first, so the statuses are sorted: one save succeeds, and the other
  // finds its revision outdated.
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 412]);
});

test('what is no complete model, no character, or comes from elsewhere changes nothing', async () => {
  const { etag } = await ask('GET', '/default');
  const match = { 'If-Match': etag };
  // Most rows spoil one thing in an otherwise good request. The cut model, for example, has 22
  // bytes while its header says 24, and the two GET paths try to climb out of the folder, once
  // plainly and once encoded.
  const refused: [
    status: number,
    method: string,
    path: string,
    headers?: Record<string, string>,
    body?: Buffer,
  ][] = [
    [428, 'PUT', '/default', {}, glb(9)],
    [412, 'PUT', '/default', { 'If-Match': '"old"' }, glb(9)],
    [400, 'PUT', '/default', match, Buffer.from('not a model at all, but long')],
    [400, 'PUT', '/default', match, glb(9).subarray(0, 22)],
    [404, 'PUT', '/gun', match, glb(9)],
    [404, 'GET', '/../gun'],
    [404, 'GET', '/..%2f..%2fgun.glb'],
    [405, 'DELETE', '/default'],
    [403, 'PUT', '/default', { ...match, Origin: 'https://elsewhere.example' }, glb(9)],
    [403, 'GET', '/', { Host: 'elsewhere.example' }],
  ];
  for (const [status, method, path, headers, body] of refused) {
    const answer = await ask(method, path, headers, body);
    // Method and path are compared along with the status, so that a failure shows which row it
    // was.
    expect([method, path, answer.status]).toEqual([method, path, status]);
    expect(jsonOf(answer).error).toMatch(/\S/);
  }
  // Checked after all the rows: the default model still has its first bytes, and no save was
  // reported.
  expect(readFileSync(join(root, models, 'player.glb'))).toEqual(glb(1));
  expect(saves).toBe(0);
});
