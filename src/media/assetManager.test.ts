/*
 * Tests the media manager through its public functions against a fake server that records
 * downloads, manifest requests and stored files. A test typically adds groups to the server's
 * manifest, reads files or preloads groups, and then compares the bytes, the downloads or the
 * progress calls. The manager keeps its memory between tests, so the caches are cleared after each
 * one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  areGroupsLoaded,
  clearMediaCaches,
  fetchMediaBytes,
  getAssetUrl,
  isGameAsset,
  loadManifest,
  type PreloadProgress,
  preloadAssetGroups,
  resolveAssetUrl,
} from './assetManager.ts';
import { installFakeMediaServer, mediaOrigin } from './fakeMediaServer.ts';
import type { AssetGroup } from './mediaManifest.ts';
import { appVersion } from './platform.ts';

const key = (name: string) => `${mediaOrigin}/media/${name}`;
const bytes = (text: string) => Uint8Array.from(new TextEncoder().encode(text));
const textOf = async (name: string) => new TextDecoder().decode(await fetchMediaBytes(key(name)));
const cacheName = `nuvaro-media-v${appVersion}`;

let server: ReturnType<typeof installFakeMediaServer>;

/**
 * Joins the texts into one bundle, puts it on the server and lists it in the manifest. Adding an
 * id again replaces its manifest entry, while a bundle under another name stays on the server.
 */
function addGroup(
  id: string,
  bundleUrl: string,
  contents: Record<string, string>,
  extra?: Partial<AssetGroup>,
) {
  let offset = 0;
  const assets = Object.entries(contents).map(([name, text]) => {
    const asset = { key: name, offset, length: bytes(text).length, mime: 'image/png' };
    offset += asset.length;
    return asset;
  });
  const bundle = bytes(Object.values(contents).join(''));
  server.files.set(key(bundleUrl), bundle);
  server.manifest.groups[id] = { bundleUrl, bundleBytes: bundle.length, assets, ...extra };
}

beforeEach(() => {
  server = installFakeMediaServer();
});

afterEach(async () => {
  // Comes before the stubs are removed, so that it clears the caches the test has used.
  await clearMediaCaches();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

describe('bundles', () => {
  it('cuts a bundle into its files and downloads it once for everyone who waits', async () => {
    addGroup('core', 'core-1.bundle', { 'a.png': 'first', 'b.png': 'second' });
    // Both reads start before the bundle has arrived, so they have to share one load.
    expect(await Promise.all([textOf('a.png'), textOf('b.png')])).toEqual(['first', 'second']);
    expect(server.downloads).toEqual([key('core-1.bundle')]);
    const copy = await fetchMediaBytes(key('a.png'));
    copy.fill(0);
    expect(await textOf('a.png')).toBe('first');
  });

  it('reads a stored bundle instead of the network, unless its size is wrong', async () => {
    addGroup('core', 'core-1.bundle', { 'a.png': 'fresh' });
    // The stored texts differ from the server's, which shows where the bytes came from: "saved"
    // has the 5 bytes that the manifest expects for "fresh", "save" only 4.
    const store = async (text: string) =>
      (await caches.open(cacheName)).put(key('core-1.bundle'), new Response(bytes(text)));
    await store('saved');
    expect(await textOf('a.png')).toBe('saved');
    expect(server.downloads).toEqual([]);
    await clearMediaCaches();
    await store('save');
    expect(await textOf('a.png')).toBe('fresh');
  });

  it('never cuts a changed bundle with the old offsets', async () => {
    addGroup('core', 'core-1.bundle', { 'a.png': 'aaaa', 'b.png': 'bb' });
    expect(await textOf('b.png')).toBe('bb');
    const kept = server.stored.get(cacheName) ?? new Map();
    await clearMediaCaches();
    // Clearing removed the stored files as well, so the old bundle is put back to lie beside the
    // new manifest.
    server.stored.set(cacheName, kept);
    addGroup('core', 'core-2.bundle', { 'a.png': 'AA', 'b.png': 'BBBB' });
    // b.png moves from offset 4, length 2 to offset 2, length 4. The old bundle "aaaabb" cut that
    // way would give "aabb".
    expect(await textOf('b.png')).toBe('BBBB');
  });

  it('deletes stored bundles that a new manifest no longer names, but none without a manifest', async () => {
    addGroup('core', 'core-1.bundle', { 'a.png': 'a' });
    addGroup('game:chess', 'chess-1.bundle', { 'b.png': 'b' });
    await preloadAssetGroups(['core', 'game:chess']);
    const stored = () => [...(server.stored.get(cacheName)?.keys() ?? [])];
    addGroup('core', 'core-2.bundle', { 'a.png': 'A' });
    // Without a fresh manifest the preload goes on with the one in memory, which still names
    // core-1, and nothing may be deleted.
    server.manifestStatus = 503;
    await preloadAssetGroups(['core']);
    expect(stored()).toEqual([key('core-1.bundle'), key('chess-1.bundle')]);
    server.manifestStatus = 200;
    await preloadAssetGroups(['core']);
    // The deletion may end after the preload has resolved, so the test polls for the result.
    await vi.waitFor(() => expect(stored()).toEqual([key('chess-1.bundle'), key('core-2.bundle')]));
  });

  it('refuses a short file and stores nothing of it', async () => {
    addGroup('core', 'core-1.bundle', { 'a.png': 'whole' });
    server.files.set(key('core-1.bundle'), bytes('whol'));
    await expect(textOf('a.png')).rejects.toThrow(
      `Bundle size mismatch for ${key('core-1.bundle')}: got 4, expected 5`,
    );
    expect(server.stored.get(cacheName)?.size).toBe(0);
    // The failed load is no longer registered, so the next read downloads the file again.
    server.files.set(key('core-1.bundle'), bytes('whole'));
    expect(await textOf('a.png')).toBe('whole');
  });

  it('asks once more for a manifest that lacks a key', async () => {
    addGroup('core', 'core-1.bundle', { 'a.png': 'a' });
    await textOf('a.png');
    addGroup('game:chess', 'chess-1.bundle', { 'board.webp': 'board' });
    expect(await textOf('board.webp')).toBe('board');
    await expect(textOf('nowhere.png')).rejects.toThrow(`Unknown media asset: ${key('nowhere.png')}`);
    // One request for a.png, one because board.webp was not in that manifest, and one for
    // nowhere.png before it is given up.
    expect(server.manifestRequests).toBe(3);
  });
});

it('reads the manifest of its own build, and the latest once that is gone', async () => {
  vi.stubEnv('VITE_MEDIA_MANIFEST', 'asset-manifest-1.json');
  addGroup('game:billiards', 'billiards-1.bundle', { 'table.webp': 'old table', 'balls.webp': 'balls' });
  // A clone, because the next addGroup changes server.manifest in place.
  server.ownManifests.set('asset-manifest-1.json', structuredClone(server.manifest));
  addGroup('game:billiards', 'billiards-2.bundle', {
    'new-table.webp': 'new table',
    'balls.webp': 'new balls',
  });
  expect(await textOf('table.webp')).toBe('old table');

  await clearMediaCaches();
  server.ownManifests.clear();
  expect(await textOf('balls.webp')).toBe('new balls');
});

describe('an encrypted group', () => {
  const base64 = (data: ArrayBuffer) => btoa(String.fromCharCode(...new Uint8Array(data)));

  async function addEncrypted(text: string) {
    const aes = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, true, ['encrypt']);
    const iv = crypto.getRandomValues(new Uint8Array(12));
    // Web Crypto appends the 16-byte tag to the ciphertext; the manifest carries it separately, so
    // the two are cut apart below. AES-GCM ciphertext is as long as its text, so the bundleBytes
    // that addGroup takes from the plain text also fits the sealed file.
    const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv, tagLength: 128 }, aes, bytes(text));
    server.manifest.key = base64(await crypto.subtle.exportKey('raw', aes));
    addGroup(
      'game:chess',
      'chess-1.bundle',
      { 'a.png': text },
      {
        encrypted: true,
        iv: base64(iv.buffer),
        authTag: base64(sealed.slice(-16)),
      },
    );
    // addGroup has put the plain text on the server; the caller must replace it with these sealed
    // bytes.
    return new Uint8Array(sealed.slice(0, -16));
  }

  it('is stored sealed and read open; a broken copy is downloaded again', async () => {
    const sealed = await addEncrypted('secret');
    server.files.set(key('chess-1.bundle'), sealed);
    // Has 6 bytes like the sealed file, so its length does not give it away, only the decryption
    // does.
    const broken = new Response(bytes('broken'));
    await (await caches.open(cacheName)).put(key('chess-1.bundle'), broken);
    expect(await textOf('a.png')).toBe('secret');
    expect(server.downloads).toHaveLength(1);
    // Cloned because the body of a response can be read only once.
    const stored = server.stored.get(cacheName)?.get(key('chess-1.bundle'))?.clone();
    expect(new Uint8Array((await stored?.arrayBuffer()) ?? new ArrayBuffer(0))).toEqual(sealed);
  });

  it('fails when the fresh file does not decrypt either', async () => {
    await addEncrypted('secret');
    server.files.set(key('chess-1.bundle'), bytes('broken'));
    await expect(textOf('a.png')).rejects.toThrow();
    // The first file, and one repeat after its decryption failed.
    expect(server.downloads).toHaveLength(2);
  });
});

describe('preloading', () => {
  const watch = () => vi.fn<PreloadProgress>();

  it.each([[[]], [['', '']], [['game:unknown']]])('has nothing to load for %j', async (ids) => {
    const progress = watch();
    await preloadAssetGroups(ids, progress);
    // No group is left once empty and unknown ids are dropped, so the single call carries 100 and
    // no byte counts.
    expect(progress.mock.calls).toEqual([[100]]);
  });

  it('counts the bytes of all groups, a failed one as done', async () => {
    addGroup('core', 'core-1.bundle', { 'a.png': '123456' });
    addGroup('game:chess', 'chess-1.bundle', { 'b.png': '1234' });
    server.files.delete(key('chess-1.bundle'));
    const progress = watch();
    await preloadAssetGroups(['core', 'game:chess', 'core'], progress);
    const percents = progress.mock.calls.map(([percent]) => percent);
    expect(percents[0]).toBe(0);
    // 30 is 3 of 10 bytes: a report from the middle of the 6-byte core bundle. The second "core"
    // in the list is not counted again.
    expect(percents).toContain(30);
    // The missing chess bundle adds its 4 bytes when its load fails, so the total is still
    // reached.
    expect(progress).toHaveBeenLastCalledWith(100, { loadedBytes: 10, totalBytes: 10 });
    expect(await textOf('a.png')).toBe('123456');

    const again = watch();
    await preloadAssetGroups(['core'], again);
    // First the opening report, already full since core is in memory, then the closing one.
    expect(again.mock.calls).toEqual([
      [100, { loadedBytes: 6, totalBytes: 6 }],
      [100, { loadedBytes: 6, totalBytes: 6 }],
    ]);
  });

  it('needs the manifest everywhere but on a development host', async () => {
    server.manifestStatus = 503;
    await expect(preloadAssetGroups(['core'])).rejects.toThrow('asset-manifest.json failed: 503');
    vi.stubGlobal('location', new URL('http://localhost:4000/'));
    const progress = watch();
    await preloadAssetGroups(['core'], progress);
    expect(progress.mock.calls).toEqual([[100]]);
  });

  it('goes on with the manifest in memory when a new one cannot be loaded', async () => {
    addGroup('game:chess', 'chess-1.bundle', { 'a.png': 'a' });
    await loadManifest();
    server.manifestStatus = 503;
    // The manifest lists the group, but its bytes are not in memory yet. An id that the manifest
    // does not list is ignored, hence true below.
    expect(areGroupsLoaded(['game:chess'])).toBe(false);
    await preloadAssetGroups(['game:chess']);
    expect(areGroupsLoaded(['game:chess', 'game:unknown'])).toBe(true);
    expect(await textOf('a.png')).toBe('a');
  });

  it('drops the caches of earlier versions and no others', async () => {
    for (const name of ['nuvaro-media-v1.0.0', cacheName, 'nuvaro-avatars-v1']) await caches.open(name);
    await preloadAssetGroups(['core']);
    expect(await caches.keys()).toEqual([cacheName, 'nuvaro-avatars-v1']);
  });
});

it('gives addresses to interface media only', async () => {
  addGroup('core', 'core-1.bundle', { 'a.svg': '<svg/>' });
  addGroup('game:chess', 'chess-1.bundle', { 'b.png': 'b' });
  expect(isGameAsset(key('b.png'))).toBe(false);
  await loadManifest();
  expect(isGameAsset(key('b.png'))).toBe(true);
  expect(resolveAssetUrl(key('b.png'))).toBe('');
  await expect(getAssetUrl(key('b.png'))).rejects.toThrow('Game asset has no URL (use memory APIs)');
  expect(await getAssetUrl(key('a.svg'))).toBe(key('a.svg'));
  // Not in memory yet, so the key itself is the address; after the fetch below it is a blob URL.
  expect(resolveAssetUrl(key('a.svg'))).toBe(key('a.svg'));
  await fetchMediaBytes(key('a.svg'));
  expect(resolveAssetUrl(key('a.svg'))).toMatch(/^blob:/);
});
