/*
 * Tests the loading of preview PNGs against a stubbed `fetch`, and the chess pictures against the
 * real files on disk. `serve` sets the answers for one test, `load` turns the outcome into bytes
 * or an error message so that both compare alike, and the stub is removed after each test.
 */
import { readFileSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { loadPreviewPng } from './previewPng.ts';
import { isSkinSubject, listPreviewSubjects } from './previewSubjects.ts';

/**
 * The eight signature bytes and one more, so a cut to seven bytes breaks the signature.
 */
const png = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 1]);
const webp = new TextEncoder().encode('RIFF----WEBP');
const subject = { previewUrl: 'https://media.test/a.png', previewAssetId: 'chess/a.png' };

/** Each address answers with these bytes, and the manifest lists the picture under "original.png". */
function serve(files: Record<string, Uint8Array<ArrayBuffer>>, id = subject.previewAssetId) {
  const manifest = { groups: { core: { assets: [{ id, key: 'https://media.test/original.png' }] } } };
  const fetched = vi.fn(async (url: string) => {
    if (url.endsWith('asset-manifest.json')) return Response.json(manifest);
    // An address without bytes answers 404, which is how a missing picture is played.
    const bytes = files[url.replace('https://media.test/', '')];
    return bytes ? new Response(bytes) : new Response(null, { status: 404 });
  });
  vi.stubGlobal('fetch', fetched);
  return fetched;
}
afterEach(() => vi.unstubAllGlobals());

const load = (signal = new AbortController().signal) =>
  loadPreviewPng(subject, signal).then(
    async (blob) => new Uint8Array(await blob.arrayBuffer()),
    (failure: Error) => failure.message,
  );

test.each([
  ['a PNG is taken as it is', { 'a.png': png }, png],
  ['the original replaces another format', { 'a.png': webp, 'original.png': png }, png],
  ['the original replaces a missing picture', { 'original.png': png }, png],
  ['the original must be whole', { 'original.png': png.slice(0, 7) }, 'Invalid preview PNG'],
])('%s', async (_, files, result) => {
  serve(files as Record<string, Uint8Array<ArrayBuffer>>);
  expect(await load()).toEqual(result);
});

test('a picture that is not listed fails; an aborted load asks for nothing more', async () => {
  // The manifest lists only "other", so the search for the subject's id finds nothing.
  serve({}, 'other');
  expect(await load()).toBe('Preview PNG missing from manifest');
  const fetched = serve({});
  // The stub ignores the signal and answers 404. The one call is that request; a second would mean
  // that the manifest was asked for despite the abort.
  await load(AbortSignal.abort());
  expect(fetched).toHaveBeenCalledOnce();
});

test('every chess set has a real PNG among the media', () => {
  const sets = listPreviewSubjects([]).flatMap((listed) => (isSkinSubject(listed) ? [] : [listed]));
  // Adding or removing a chess set means changing this count.
  expect(new Set(sets.map(({ id }) => id)).size).toBe(5);
  for (const { previewAssetId } of sets) {
    // The asset id doubles as a path relative to the working directory, so the tests must run from
    // the project root.
    expect(readFileSync(previewAssetId).subarray(0, 8)).toEqual(Buffer.from(png.subarray(0, 8)));
  }
});
