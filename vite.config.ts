import { existsSync, readFileSync } from 'node:fs';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import packageJson from './package.json' with { type: 'json' };

/** Address of the packed media of the interface, which the page sends for at once; empty before they are packed. */
function findCoreMedia(): string {
  const manifest = new URL('build/media/asset-manifest.json', import.meta.url);
  if (!existsSync(manifest)) return '';
  const { groups } = JSON.parse(readFileSync(manifest, 'utf8'));
  return `${process.env.VITE_MEDIA_BASE?.trim().replace(/\/$/, '') || '/media'}/${groups.core.bundleUrl}`;
}

/** An object, because a bare address would hide from the server under which one its reader sees the page. */
const server = { target: process.env.NUVARO_SERVER ?? 'http://127.0.0.1:4100' };
// The splash writes the version before any script runs.
process.env.VITE_APP_VERSION = packageJson.version;
process.env.VITE_CORE_MEDIA = findCoreMedia();

export default defineConfig({
  plugins: [react(), tailwindcss()],
  build: {
    outDir: 'build/web',
    emptyOutDir: true,
    // The budget script reads which chunks the page needs before it can show anything.
    manifest: 'build-manifest.json',
    // The 2D framework alone; it loads with the first game that needs it.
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
