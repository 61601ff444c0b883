// What the page loads before it can show anything: the entry script and everything it imports at once.
import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

const limit = 250 * 1024;
const web = new URL('../build/web/', import.meta.url);
const chunks = JSON.parse(readFileSync(new URL('build-manifest.json', web), 'utf8'));
const waiting = Object.keys(chunks).filter((name) => chunks[name].isEntry);
const needed = new Set();
while (waiting.length > 0) {
  const name = waiting.pop();
  if (needed.has(name)) continue;
  needed.add(name);
  waiting.push(...(chunks[name].imports ?? []));
}
let total = 0;
for (const name of needed) total += gzipSync(readFileSync(new URL(chunks[name].file, web))).length;
console.log(`First script: ${(total / 1024).toFixed(1)} KB gzipped of ${limit / 1024} KB.`);
if (total > limit) {
  console.error('The first script is too large: load what the first page does not need on demand.');
  process.exit(1);
}
