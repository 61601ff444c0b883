import { createHash } from 'node:crypto';
import { extname } from 'node:path';
import fixedNames from './fixed-names.json';

const fixed: Record<string, string> = fixedNames;

/** Sounds and pictures that several 3D games share lie beside the base character. */
const sharedCharacterFiles = [
  'table-arena/download/3d-models/player.glb',
  'table-arena/download/3d-models/skins/',
  'volleyball/download/',
];

/** Depends on the path only, so that code can keep the name when the content changes. */
export function mediaNameOf(source: string): string {
  const hash = createHash('sha256').update(source).digest('hex').slice(0, 16);
  return fixed[source] ?? hash + extname(source).toLowerCase();
}

/** Everything outside the games' own folders is needed from the first page on, except for the items' large pictures. */
export function mediaGroupOf(source: string): string {
  if (source.startsWith('src/assets/shop/large/')) return 'large_items';
  const gameFile = source.match(/^src\/features\/game\/(([^/]+)\/download\/.+)$/);
  if (!gameFile) return 'core';
  const [, file = '', folder = ''] = gameFile;
  if (sharedCharacterFiles.some((shared) => file.startsWith(shared))) return 'game:shared_character';
  return `game:${folder.replaceAll('-', '_')}`;
}

const mimeTypes: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.svg': 'image/svg+xml',
  '.gif': 'image/gif',
  '.avif': 'image/avif',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.ogg': 'audio/ogg',
  '.m4a': 'audio/mp4',
  '.glb': 'model/gltf-binary',
  '.lottie': 'application/zip',
  '.json': 'application/json',
};

export function mediaTypeOf(name: string): string {
  const type = mimeTypes[extname(name).toLowerCase()];
  if (!type) throw new Error(`No media type is known for ${name}`);
  return type;
}
