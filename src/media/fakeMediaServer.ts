/*
 * Replaces the globals `location`, `XMLHttpRequest`, `fetch` and `caches`, so that manifest and
 * bundle loading runs in a test without a server. Bundles come through the request class and
 * manifests through `fetch`. The replacements share the returned object and read it at call time,
 * so a test can change files or the manifest between two loads and then look at the recorded
 * downloads and caches.
 */
import { vi } from 'vitest';
import type { AssetManifest } from './mediaManifest.ts';

export const mediaOrigin = 'https://play.example';

/** Simulates the network and the Cache API; tests can change its files. */
export function installFakeMediaServer() {
  const files = new Map<string, Uint8Array<ArrayBuffer>>();
  const stored = new Map<string, Map<string, Response>>();
  const downloads: string[] = [];
  const server = {
    manifest: { groups: {} } as AssetManifest,
    manifestStatus: 200,
    manifestRequests: 0,
    /** By name, in place of the latest one. */
    ownManifests: new Map<string, AssetManifest>(),
    files,
    stored,
    downloads,
  };

  class FakeRequest {
    url = '';
    status = 0;
    response: ArrayBuffer | null = null;
    responseType = '';
    onprogress: ((event: { loaded: number }) => void) | null = null;
    onload: (() => void) | null = null;
    onerror: (() => void) | null = null;

    open(_method: string, url: string) {
      this.url = url;
    }

    async send() {
      downloads.push(this.url);
      const file = files.get(this.url);
      await Promise.resolve();
      // As in a browser, an HTTP error also ends in `onload`, so the caller has to check `status`.
      if (!file) {
        this.status = 404;
        this.onload?.();
        return;
      }
      this.onprogress?.({ loaded: Math.floor(file.length / 2) });
      await Promise.resolve();
      this.status = 200;
      this.response = file.slice().buffer;
      this.onload?.();
    }
  }

  vi.stubGlobal('location', new URL(`${mediaOrigin}/games`));
  vi.stubGlobal('XMLHttpRequest', FakeRequest);
  vi.stubGlobal('fetch', async (url: string) => {
    server.manifestRequests += 1;
    const name = url.slice(`${mediaOrigin}/media/`.length);
    const manifest = name === 'asset-manifest.json' ? server.manifest : server.ownManifests.get(name);
    // An unknown name gives 404 whatever `manifestStatus` is, so `requestManifest` goes on to the
    // latest manifest and the counter rises by two.
    if (!manifest) return new Response('', { status: 404 });
    return new Response(JSON.stringify(manifest), { status: server.manifestStatus });
  });
  vi.stubGlobal('caches', {
    keys: async () => [...stored.keys()],
    delete: async (name: string) => stored.delete(name),
    open: async (name: string) => {
      const entries = stored.get(name) ?? new Map<string, Response>();
      stored.set(name, entries);
      return {
        keys: async () => [...entries.keys()].map((url) => ({ url })),
        // A body can be read only once; the clone keeps the stored response readable for the next
        // match.
        match: async (url: string) => entries.get(url)?.clone(),
        put: async (url: string, response: Response) => void entries.set(url, response),
        delete: async (url: string) => entries.delete(url),
      };
    },
  });
  return server;
}
