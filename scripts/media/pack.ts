// Names every media file, writes the client's tables and packs the bundles that the media manager loads. Deletes nothing:
// pages of earlier builds are still open. The build imports it and goes on with what it exports.
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import fixedNames from './fixed-names.json';
import { mediaGroupOf, mediaNameOf, mediaTypeOf } from './mediaGroups.ts';
import { mediaSources, projectRoot as root } from './mediaSources.ts';
import { mediaTable } from './mediaTable.ts';
import { packPictures } from './packedPictures.ts';

const target = `${root}build/media/`;
/** Names of all files that this build needs. */
export const mediaNames: string[] = [];
const isGameGroup = (group: string) => group.startsWith('game:');

/** Renamed when whole: a running server may send the file meanwhile. */
function writeWhenChanged(path: string, content: string | Buffer) {
  const bytes = Buffer.from(content);
  if (existsSync(path) && readFileSync(path).equals(bytes)) return;
  const unfinished = `${path}.${process.pid}`;
  writeFileSync(unfinished, bytes);
  renameSync(unfinished, path);
}

function writeMedia(name: string, content: string | Buffer) {
  writeWhenChanged(target + name, content);
  mediaNames.push(name);
}

const hashOf = (content: string | Buffer) => createHash('sha256').update(content).digest('hex').slice(0, 16);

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
  const bundleUrl = `${group.replace(':', '-')}-${hashOf(bundle)}.bundle`;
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
const groups = new Map(
  [...new Set(sources.map(mediaGroupOf))].map((group) => {
    const files = sources.filter((source) => mediaGroupOf(source) === group);
    return [group, packGroup(group, files)] as const;
  }),
);
/** Size of the interface's media, which every first start downloads. */
export const coreBytes = groups.get('core')?.bundleBytes ?? 0;

const manifest = JSON.stringify({ groups: Object.fromEntries(groups) });
export const manifestName = `asset-manifest-${hashOf(manifest)}.json`;
writeMedia(manifestName, manifest);
writeMedia(`${manifestName}.br`, brotliCompressSync(manifest));
writeMedia(`${manifestName}.gz`, gzipSync(manifest, { level: 9 }));
// For pages in development, which stay open while media are packed again.
writeMedia('newest-manifest.json', manifest);
