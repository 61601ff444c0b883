/*
 * Builds the gallery into a temporary folder and serves the result with Vite's preview server
 * until it is closed. `start` is the only way to get an instance, so each one has a finished build
 * and a running server, and it owns the folder, which `close` deletes.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build, type PreviewServer, preview } from 'vite';

const configFile = fileURLToPath(new URL('../gallery/vite.config.ts', import.meta.url));

/** Serves the gallery without a game server. Built first, because hundreds of single modules take seconds to load. */
export class GalleryServer {
  readonly #folder: string;
  readonly #server: PreviewServer;

  private constructor(folder: string, server: PreviewServer) {
    this.#folder = folder;
    this.#server = server;
  }

  static async start(): Promise<GalleryServer> {
    const outDir = mkdtempSync(join(tmpdir(), 'nuvaro-gallery-'));
    const shared = { configFile, mode: 'development', logLevel: 'error' } as const;
    await build({
      ...shared,
      build: { outDir, emptyOutDir: true, minify: false, reportCompressedSize: false },
    });
    // The preview reads the folder just built. Port 0 takes any free port, so parallel runs don't
    // collide and the address must be asked from the server.
    return new GalleryServer(outDir, await preview({ ...shared, build: { outDir }, preview: { port: 0 } }));
  }

  get address(): string {
    const [address] = this.#server.resolvedUrls?.local ?? [];
    if (!address) throw new Error('The gallery has no address');
    return address;
  }

  addressOf(scene: string, query = ''): string {
    // The query has to precede the hash, or it would become part of the scene's name.
    return `${this.address}${query}#${scene}`;
  }

  async close() {
    // The server stops first, so that it never serves from a deleted folder.
    await this.#server.close();
    rmSync(this.#folder, { recursive: true });
  }
}
