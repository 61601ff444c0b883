// Names every media file, writes the client's tables and packs the bundles that the media manager loads.
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import fixedNames from './fixed-names.json';
import { mediaGroupOf, mediaNameOf, mediaTypeOf } from './mediaGroups.ts';
import { mediaSources, projectRoot as root } from './mediaSources.ts';
import { mediaTable } from './mediaTable.ts';
import { packPictures } from './packedPictures.ts';

const target = `${root}build/media/`;
const written = new Set<string>();
const isGameGroup = (group: string) => group.startsWith('game:');

function writeWhenChanged(path: string, content: string | Buffer) {
  const bytes = Buffer.from(content);
  if (existsSync(path) && readFileSync(path).equals(bytes)) return;
  writeFileSync(path, bytes);
}

function writeMedia(name: string, content: string | Buffer) {
  writeWhenChanged(target + name, content);
  written.add(name);
}

function packGroup(group: string, sources: string[]) {
  const parts: Buffer[] = [];
  let offset = 0;
  const assets = sources.map((source) => {
    const bytes = readFileSync(root + source);
    const packed = pictures.get(source) ?? bytes;
    const key = mediaNameOf(source);
    const mime = packed.equals(bytes) ? mediaTypeOf(source) : 'image/webp';
    const asset = { key, offset, length: packed.length, mime, id: source };
    parts.push(packed);
    offset += packed.length;
    // Games read their media from memory. The others are also loaded by URL, and that states the source's format.
    if (!isGameGroup(group)) writeMedia(key, bytes);
    return asset;
  });
  const bundle = Buffer.concat(parts);
  // Browsers cache a bundle by its URL, so changed content needs a new URL.
  const hash = createHash('sha256').update(bundle).digest('hex').slice(0, 16);
  const bundleUrl = `${group.replace(':', '-')}-${hash}.bundle`;
  writeMedia(bundleUrl, bundle);
  return { bundleUrl, bundleBytes: bundle.length, assets };
}

const sources = mediaSources();
const pictures = await packPictures(root, sources, `${root}build/pictures/`);
const named = [...new Set([...sources, ...Object.keys(fixedNames)])].sort();
const hasUrl = (source: string) => !isGameGroup(mediaGroupOf(source));
const tables = `${root}src/media/`;
writeWhenChanged(`${tables}mediaFiles.generated.ts`, mediaTable('mediaFiles', named.filter(hasUrl)));
writeWhenChanged(
  `${tables}gameMediaFiles.generated.ts`,
  mediaTable(
    'gameMediaFiles',
    named.filter((source) => !hasUrl(source)),
  ),
);

mkdirSync(target, { recursive: true });
const groups = [...new Set(sources.map(mediaGroupOf))].map((group) => {
  const files = sources.filter((source) => mediaGroupOf(source) === group);
  return [group, packGroup(group, files)] as const;
});
writeMedia('asset-manifest.json', JSON.stringify({ groups: Object.fromEntries(groups) }));
for (const name of readdirSync(target)) {
  if (!written.has(name)) rmSync(target + name, { recursive: true });
}
