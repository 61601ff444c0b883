// Writes a compressed copy beside every text file of the built client; the server sends it to browsers that accept it.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { brotliCompressSync, gzipSync } from 'node:zlib';

const build = fileURLToPath(new URL('../build/', import.meta.url));
const folders = ['web/assets', 'media'];

for (const folder of folders) {
  for (const name of readdirSync(join(build, folder))) {
    if (!/\.(js|css|json)$/.test(name)) continue;
    const path = join(build, folder, name);
    const content = readFileSync(path);
    writeFileSync(`${path}.br`, brotliCompressSync(content));
    writeFileSync(`${path}.gz`, gzipSync(content, { level: 9 }));
  }
}
