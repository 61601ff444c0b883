// Size limits of what a first start downloads: the entry script with its static imports, and the interface's media.
import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

const scriptLimitKb = 250;
/** At 10 Mbit/s this takes three of the six seconds that a first start may take. */
const mediaLimitKb = 3500;

const build = new URL('../build/', import.meta.url);
const chunks = JSON.parse(readFileSync(new URL('web/build-manifest.json', build), 'utf8'));
const waiting = Object.keys(chunks).filter((name) => chunks[name].isEntry);
const needed = new Set();
while (waiting.length > 0) {
  const name = waiting.pop();
  if (needed.has(name)) continue;
  needed.add(name);
  waiting.push(...(chunks[name].imports ?? []));
}
let script = 0;
for (const name of needed) {
  script += gzipSync(readFileSync(new URL(`web/${chunks[name].file}`, build))).length / 1024;
}
const { groups } = JSON.parse(readFileSync(new URL('media/asset-manifest.json', build), 'utf8'));
const media = groups.core.bundleBytes / 1024;

console.log(`First script: ${script.toFixed(1)} KB gzipped of ${scriptLimitKb} KB.`);
console.log(`Media of the interface: ${media.toFixed(0)} KB of ${mediaLimitKb} KB.`);
if (script > scriptLimitKb) {
  console.error(
    'The first script is too large: load what the first page does not need with #ui/onDemand.tsx.',
  );
}
if (media > mediaLimitKb) {
  console.error('The media in src/assets are too large: make the pictures smaller, or give them to a game.');
}
if (script > scriptLimitKb || media > mediaLimitKb) process.exit(1);
