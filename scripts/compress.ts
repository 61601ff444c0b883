import { readdirSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';

/** Writes a compressed copy beside every script and style; the server sends it to browsers that accept it. */
export async function compressFiles(folder: string) {
  const paths = readdirSync(folder).map((name) => `${folder}/${name}`);
  await Promise.all(
    paths
      .filter((path) => /\.(js|css)$/.test(path))
      .map(async (path) => {
        const content = await readFile(path);
        await writeFile(`${path}.br`, await promisify(brotliCompress)(content));
        await writeFile(`${path}.gz`, await promisify(gzip)(content, { level: 9 }));
      }),
  );
}
