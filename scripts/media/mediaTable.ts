/*
 * Turns source paths into the text of a TypeScript module that maps each path to its media name,
 * in the order given.
 */
import { mediaNameOf } from './mediaGroups.ts';

export function mediaTable(name: string, sources: string[]): string {
  const taken = new Map<string, string>();
  const rows = sources.map((source) => {
    const file = mediaNameOf(source);
    const other = taken.get(file);
    // Two sources with one name would overwrite each other in the media folder, so the build stops
    // here.
    if (other) throw new Error(`${source} and ${other} share the media name ${file}`);
    taken.set(file, source);
    return `  '${source}': '${file}',\n`;
  });
  return `// Written by scripts/media/pack.ts.\nexport const ${name} = {\n${rows.join('')}} as const;\n`;
}
