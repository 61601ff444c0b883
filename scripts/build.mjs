// Builds the client beside its earlier builds. A running server stays with the one that it started with.
import { rmSync } from 'node:fs';
import { build } from 'vite';
import { isWithinBudget } from './budget.ts';
import { compressFiles } from './compress.ts';
import { publish } from './publish.ts';
import { clientSettings, root } from './ready.mjs';

// Read first, as Vite's configuration adds some.
const settings = clientSettings();
const { coreBytes, manifestName, mediaNames } = await import('./media/pack.ts');
process.env.VITE_MEDIA_MANIFEST = manifestName;

// A folder of its own: when the server restarts meanwhile, that builds, too.
const folder = `${root}build/next-${process.pid}`;
// Only a build that has failed is still there.
process.on('exit', () => rmSync(folder, { recursive: true, force: true }));
for (const name of ['vite.config.ts', 'vite.tools.config.ts']) {
  await build({ configFile: root + name, logLevel: 'warn', build: { outDir: folder } });
}
if (!isWithinBudget(folder, coreBytes)) process.exit(1);
await compressFiles(`${folder}/assets`);
publish(`${root}build`, { folder, settings, mediaNames }, manifestName);
