/*
 * Configures Vite for the gallery, with the same middlewares in development and preview. They
 * stand in for the game server: API requests get an empty 404, and media comes from the build
 * folder.
 */
import { createReadStream, existsSync } from 'node:fs';
import { basename } from 'node:path';
import { fileURLToPath } from 'node:url';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { type Connect, defineConfig } from 'vite';

/**
 * Ends with a slash, so names can be appended directly.
 */
const project = fileURLToPath(new URL('../../', import.meta.url));

function serveMedia(middlewares: Connect.Server) {
  middlewares.use('/api', (_, response) => {
    response.statusCode = 404;
    response.end('{}');
  });
  middlewares.use('/media', (request, response, next) => {
    // Folders and query are dropped: /a/b.svg?v=1 becomes b.svg.
    const name = basename((request.url ?? '').split('?')[0] ?? '');
    const file = `${project}build/media/${name}`;
    // A file that has not been packed is left to the next middleware.
    if (!name || !existsSync(file)) return next();
    const type = { svg: 'image/svg+xml', json: 'application/json' }[name.split('.').at(-1) ?? ''];
    if (type) response.setHeader('Content-Type', type);
    createReadStream(file).pipe(response);
  });
}

/** `npx vite -c e2e/gallery/vite.config.ts`: every widget in every state, without a server. */
export default defineConfig({
  root: fileURLToPath(new URL('.', import.meta.url)),
  publicDir: `${project}public`,
  cacheDir: `${project}node_modules/.vite-gallery`,
  server: { fs: { allow: [project] } },
  define: { 'import.meta.env.VITE_MEDIA_MANIFEST': '"newest-manifest.json"' },
  plugins: [
    react(),
    tailwindcss(),
    {
      name: 'packed-media',
      // Registered inside the hook, the handlers run before Vite's own middlewares.
      configureServer: ({ middlewares }) => serveMedia(middlewares),
      configurePreviewServer: ({ middlewares }) => serveMedia(middlewares),
    },
  ],
});
