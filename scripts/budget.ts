import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';

const scriptLimitKb = 250;
/** At 10 Mbit/s this takes three of the six seconds that a first start may take. */
const mediaLimitKb = 3500;

interface Chunk {
  file: string;
  isEntry?: boolean;
  imports?: string[];
}

/**
 * Limits what a first start downloads: the entry script with its static imports, and the interface's media. False when
 * that is too much.
 */
export function isWithinBudget(folder: string, coreBytes: number): boolean {
  const chunks: Record<string, Chunk> = JSON.parse(readFileSync(`${folder}/build-manifest.json`, 'utf8'));
  const needed = new Set<Chunk>();
  const waiting = Object.values(chunks).filter(({ isEntry }) => isEntry);
  for (let chunk = waiting.pop(); chunk; chunk = waiting.pop()) {
    if (needed.has(chunk)) continue;
    needed.add(chunk);
    waiting.push(...(chunk.imports ?? []).flatMap((name) => chunks[name] ?? []));
  }
  let script = 0;
  for (const { file } of needed) script += gzipSync(readFileSync(`${folder}/${file}`)).length / 1024;
  const media = coreBytes / 1024;

  console.log(`First script: ${script.toFixed(1)} KB gzipped of ${scriptLimitKb} KB.`);
  console.log(`Media of the interface: ${media.toFixed(0)} KB of ${mediaLimitKb} KB.`);
  if (script > scriptLimitKb) {
    console.error(
      'The first script is too large: load what the first page does not need with #ui/onDemand.tsx.',
    );
  }
  if (media > mediaLimitKb) {
    console.error(
      'The media in src/assets are too large: make the pictures smaller, or give them to a game.',
    );
  }
  return script <= scriptLimitKb && media <= mediaLimitKb;
}
