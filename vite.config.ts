import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';
import packageJson from './package.json' with { type: 'json' };
import { characterFiles } from './scripts/dev/characterFiles.ts';

/** URL of the interface's packed media, which index.html preloads; empty before they are packed. */
function findCoreMedia(): string {
  const manifest = new URL('build/media/newest-manifest.json', import.meta.url);
  if (!existsSync(manifest)) return '';
  const { groups } = JSON.parse(readFileSync(manifest, 'utf8'));
  return `${process.env.VITE_MEDIA_BASE?.trim().replace(/\/$/, '') || '/media'}/${groups.core.bundleUrl}`;
}

/** An object, because with a plain URL the proxy would hide the page's own host from the server. */
const server = { target: process.env.NUVARO_SERVER ?? 'http://127.0.0.1:4100' };
// index.html shows the version before any script runs.
process.env.VITE_APP_VERSION = packageJson.version;
process.env.VITE_CORE_MEDIA = findCoreMedia();
// The build names its own.
process.env.VITE_MEDIA_MANIFEST ??= 'newest-manifest.json';

interface Modules {
  getModuleInfo: (id: string) => { importedIds: readonly string[] } | null;
}

/** The module with all that it imports statically, directly or through others. */
function staticImports(start: string, modules: Modules) {
  const found = new Set<string>();
  const waiting = [start];
  for (let id = waiting.pop(); id; id = waiting.pop()) {
    if (found.has(id)) continue;
    found.add(id);
    waiting.push(...(modules.getModuleInfo(id)?.importedIds ?? []));
  }
  return found;
}

let startModules: Set<string> | null = null;
const isOfPages = (id: string) =>
  /\/src\/(rules|media|core|ui|cosmetics|people|shop|social|rooms)\/.*\.tsx?$/.test(id);

/**
 * The players' pages and dialogs are all loaded soon after the start. In one file they cost a phone one request instead
 * of sixty; what needs a library of its own keeps a file of its own.
 */
function chunkOf(id: string, modules: Modules) {
  startModules ??= staticImports(fileURLToPath(new URL('index.html', import.meta.url)), modules);
  const start = startModules;
  if (start.has(id)) return 'start';
  if (!isOfPages(id)) return null;
  const needed = staticImports(id, modules);
  return [...needed].every((other) => start.has(other) || isOfPages(other)) ? 'pages' : null;
}

/** The build rewrites other new syntax for `build.target`, but iPhones before iOS 16.4 read no file with this. */
const refuseLookbehind: Plugin = {
  name: 'refuse-lookbehind',
  generateBundle(_, files) {
    for (const file of Object.values(files)) {
      const found = file.type === 'chunk' && /.{0,60}\(\?<[=!].{0,60}/.exec(file.code);
      if (found) this.error(`A regular expression in ${file.fileName} looks behind: ${found[0]}`);
    }
  },
};

export default defineConfig({
  plugins: [react(), tailwindcss(), characterFiles(), refuseLookbehind],
  build: {
    // The oldest browsers that index.html lets start.
    target: ['chrome105', 'safari16'],
    emptyOutDir: true,
    // scripts/budget.ts reads from it which chunks the first page needs.
    manifest: 'build-manifest.json',
    // Only Phaser is this large; it is loaded with the first game that needs it.
    chunkSizeWarningLimit: 1600,
    rolldownOptions: {
      // Parts of one file are loaded together, also where one of them is imported only when needed.
      checks: { ineffectiveDynamicImport: false },
      // A package says this to the React compiler, which does not run here.
      onLog(level, log, report) {
        if (log.code !== 'MODULE_LEVEL_DIRECTIVE' || !log.message.includes('"use no memo"'))
          report(level, log);
      },
      output: {
        codeSplitting: {
          groups: [{ debugName: 'pages', name: chunkOf, includeDependenciesRecursively: false }],
        },
      },
    },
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
