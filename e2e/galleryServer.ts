import { fileURLToPath } from 'node:url';
import { createServer, type ViteDevServer } from 'vite';

const pathOf = (place: string) => fileURLToPath(new URL(place, import.meta.url));

/** Shows widgets and boards without a game server. */
export class GalleryServer {
  readonly #server: ViteDevServer;

  private constructor(server: ViteDevServer) {
    this.#server = server;
  }

  /** Two servers that prepare one cache at the same time would disturb each other, so each has a name. */
  static async start(name: string): Promise<GalleryServer> {
    const server = await createServer({
      configFile: pathOf('./gallery/vite.config.ts'),
      cacheDir: pathOf(`../node_modules/.vite-${name}`),
      // A page under test stays as it is while someone edits.
      server: { port: 0, hmr: false, watch: null },
      logLevel: 'error',
    });
    await server.listen();
    return new GalleryServer(server);
  }

  addressOf(scene: string, query = ''): string {
    return `${this.#server.resolvedUrls?.local[0]}${query}#${scene}`;
  }

  close = () => this.#server.close();
}
