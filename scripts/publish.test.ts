/*
 * Publishes small builds into a temporary folder at simulated times and asks real Fastify servers,
 * through injected requests, what they still deliver. Contents are build names, so an answer tells
 * which build it came from. A server's place among the build calls matters, as it stays with the
 * page that was newest when it started. File times come from the real clock, close to `start`,
 * while `publish` is told a time some days later; that is how files grow old here.
 */
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import fastifyStatic from '@fastify/static';
import Fastify from 'fastify';
import { beforeEach, expect, it, onTestFinished } from 'vitest';
import { serveMedia } from '#server/files/media.ts';
import { servePage } from '#server/files/page.ts';
import { publish } from './publish.ts';

const start = Date.now();
const day = 86_400_000;

let root: string;

// Vitest runs the returned function after the test, which removes the folder with its builds.
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'builds-'));
  mkdirSync(`${root}/media`);
  return () => rmSync(root, { recursive: true });
});

function write(files: Record<string, string>) {
  for (const [name, content] of Object.entries(files)) {
    mkdirSync(dirname(`${root}/${name}`), { recursive: true });
    writeFileSync(`${root}/${name}`, content);
  }
}

/** A build whose page, script, manifest and bundle carry its name. */
function build(name: string, days: number) {
  const manifest = `asset-manifest-${name}.json`;
  const mediaNames = [manifest, `${manifest}.br`, `${manifest}.gz`, `${name}.bundle`];
  for (const file of mediaNames) write({ [`media/${file}`]: name });
  // The script same.js has one name and content in all builds, so each build moves its copy over
  // the last one, and it must stay while any kept page lists it.
  write({
    'next-1/index.html': name,
    'next-1/logo.png': name,
    [`next-1/assets/${name}.js`]: name,
    'next-1/assets/same.js': 'same',
  });
  publish(root, { folder: `${root}/next-1`, settings: '', mediaNames }, manifest, start + days * day);
}

/** Answers like a server that starts now: the text, or the status of a refusal. */
async function startServer() {
  const app = Fastify();
  // Without routes of its own, the plugin only adds the means to send files from `root`.
  await app.register(fastifyStatic, { root, serve: false });
  await serveMedia(app, `${root}/media`);
  await servePage(app, root, null);
  onTestFinished(() => app.close());
  return async (path: string) => {
    const { body, statusCode } = await app.inject(path);
    return statusCode === 200 ? body : statusCode;
  };
}

const filesOf = (name: string) => [
  `/assets/${name}.js`,
  '/assets/same.js',
  `/media/asset-manifest-${name}.json`,
  `/media/${name}.bundle`,
];

it('a server stays with its build, and open pages have their scripts and media for a week after the next', async () => {
  build('first', 0);
  const get = await startServer();
  const getAll = (paths: string[]) => Promise.all(paths.map(get));
  build('second', 1);
  // The week counts from the day a build was replaced, not from its own: the first was replaced on
  // day 1, so on day 7 it is 6 days old in this sense and stays.
  build('third', 7);
  expect(await getAll(['/', '/games', '/logo.png'])).toEqual(['first', 'first', 'first']);
  const getNew = await startServer();
  for (const ask of [get, getNew]) {
    expect(await Promise.all(filesOf('first').map(ask))).toEqual(['first', 'same', 'first', 'first']);
  }
  expect(await getNew('/games')).toBe('third');

  // Now 7.1 days have passed since the second build replaced the first, whose page and files go.
  // The second was replaced on day 7 and stays.
  build('fourth', 8.1);
  expect(await getAll(filesOf('first'))).toEqual([404, 'same', 404, 404]);
  expect(await getAll(filesOf('second'))).toEqual(['second', 'same', 'second', 'second']);
  // The older server has lost its page folder and turns to the newest build, while the one started
  // on the third keeps to it.
  expect(await getAll(['/', '/logo.png'])).toEqual(['fourth', 'fourth']);
  expect(await getNew('/')).toBe('third');
  expect(await get('/media/asset-manifest.json')).toBe('fourth');
});

it('what a killed build has left does no harm and goes after a week', async () => {
  build('first', 0);
  // Neither is listed by a build: a script moved before its page was, and a folder whose build
  // never finished. On day 1 they are too young to be dropped, as a running build might own them;
  // on day 8 they are past the week.
  write({ 'assets/orphan.js': '', 'next-2/assets/half.js': '' });
  expect(await (await startServer())('/')).toBe('first');
  build('second', 1);
  expect(existsSync(`${root}/next-2`)).toBe(true);
  build('third', 8);
  expect(['next-2', 'assets/orphan.js'].filter((name) => existsSync(`${root}/${name}`))).toEqual([]);
});

it('pages of a build that had its folder to itself keep their media, too', async () => {
  // The layout from before `pages/`: publishing the first build copies `web` and `earlier` into a
  // page folder with time 1, which lists everything in `media/` as its own.
  const former = {
    'web/index.html': 'former',
    'web/assets/former.js': 'former',
    'earlier/assets/older.js': 'older',
    'media/asset-manifest.json': 'former',
    'media/former.bundle': 'former',
  };
  write(former);
  build('first', 0);
  build('second', 6);
  const get = await startServer();
  const paths = [
    '/',
    '/assets/former.js',
    '/assets/older.js',
    '/media/asset-manifest.json',
    '/media/former.bundle',
  ];
  // On day 6 the former build is still kept, so the common manifest has not been replaced: its
  // pages know no other.
  expect(await Promise.all(paths.map(get))).toEqual(['second', 'former', 'older', 'former', 'former']);
  // Its server may still run.
  expect(Object.keys(former).filter((name) => !existsSync(`${root}/${name}`))).toEqual([]);

  // The former build was replaced on day 0, 8 days ago. Its page goes, and only then is the common
  // manifest overwritten with the third build's and the old folders removed.
  build('third', 8);
  expect(await Promise.all(paths.map(get))).toEqual(['second', 404, 404, 'third', 404]);
  expect(existsSync(`${root}/web`)).toBe(false);
});
