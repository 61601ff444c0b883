import { existsSync, readFileSync } from 'node:fs';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import packageJson from './package.json' with { type: 'json' };
import { characterFiles } from './scripts/dev/characterFiles.ts';

/** URL of the interface's packed media, which index.html preloads; empty before they are packed. */
function findCoreMedia(): string {
  const manifest = new URL('build/media/asset-manifest.json', import.meta.url);
  if (!existsSync(manifest)) return '';
  const { groups } = JSON.parse(readFileSync(manifest, 'utf8'));
  return `${process.env.VITE_MEDIA_BASE?.trim().replace(/\/$/, '') || '/media'}/${groups.core.bundleUrl}`;
}

/** An object, because with a plain URL the proxy would hide the page's own host from the server. */
const server = { target: process.env.NUVARO_SERVER ?? 'http://127.0.0.1:4100' };
// index.html shows the version before any script runs.
process.env.VITE_APP_VERSION = packageJson.version;
process.env.VITE_CORE_MEDIA = findCoreMedia();

export default defineConfig({
  plugins: [react(), tailwindcss(), characterFiles()],
  build: {
    outDir: 'build/web',
    emptyOutDir: true,
    // scripts/budget.mjs reads from it which chunks the first page needs.
    manifest: 'build-manifest.json',
    // Only Phaser is this large; it is loaded with the first game that needs it.
    chunkSizeWarningLimit: 1600,
  },
  server: {
    port: 4000,
    strictPort: true,
    proxy: {
      '/api': server,
      '/media': server,
      '/uploads': server,
      '/pay/': server,
      '/socket.io': { ...server, ws: true },
    },
  },
});
