import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { version } from './package.json' with { type: 'json' };

const server = process.env.NUVARO_SERVER ?? 'http://127.0.0.1:4100';
// The splash writes the version before any script runs.
process.env.VITE_APP_VERSION = version;

export default defineConfig({
  plugins: [react(), tailwindcss()],
  build: {
    outDir: 'build/web',
    emptyOutDir: true,
    // The budget script reads which chunks the page needs before it can show anything.
    manifest: 'build-manifest.json',
    chunkSizeWarningLimit: 1500,
  },
  server: {
    port: 4000,
    proxy: {
      '/api': server,
      '/media': server,
      '/uploads': server,
      '/pay': server,
      '/socket.io': { target: server, ws: true },
    },
  },
});
