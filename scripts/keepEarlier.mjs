// Moves the scripts and styles of the last build aside before a new one: pages that stay open still load them.
import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const keptForMs = 7 * 24 * 3_600_000;
const build = fileURLToPath(new URL('../build/', import.meta.url));
const last = `${build}web/assets/`;
const earlier = `${build}earlier/assets/`;

mkdirSync(earlier, { recursive: true });
const now = new Date();
for (const name of existsSync(last) ? readdirSync(last) : []) {
  if (/\.(br|gz)$/.test(name)) continue;
  renameSync(last + name, earlier + name);
  // Their age counts from here.
  utimesSync(earlier + name, now, now);
}
for (const name of readdirSync(earlier)) {
  if (now.getTime() - statSync(earlier + name).mtimeMs > keptForMs) rmSync(earlier + name);
}
