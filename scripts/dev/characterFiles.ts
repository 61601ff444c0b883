// Lets the character rig tool read and write the games' own models. Part of the development server only.
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { copyFile, mkdir, readdir, readFile, rename, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import type { Plugin } from 'vite';

const endpoint = '/__model-viewer/game-files';
const modelFolder = 'src/features/game/table-arena/download/3d-models';
const backupFolder = 'build/model-backups';
const largestFile = 64 * 1024 * 1024;

class Refusal extends Error {
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}

/** Strong entity tag of a file, as it stands in the header. */
const revisionOf = (bytes: Uint8Array) =>
  `"${createHash('sha256').update(bytes).digest('hex').slice(0, 32)}"`;

/** Files by character id. Only these can be asked for, so no request can name another path. */
async function listCharacterFiles(root: string): Promise<Map<string, string>> {
  const files = new Map([['default', `${modelFolder}/player.glb`]]);
  for (const name of (await readdir(join(root, modelFolder, 'skins'))).sort()) {
    const id = /^(\w+)_rigged\.glb$/.exec(name)?.[1];
    if (id) files.set(id, `${modelFolder}/skins/${name}`);
  }
  return files;
}

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const parts: Buffer[] = [];
  let length = 0;
  for await (const part of request) {
    length += part.length;
    // The rest is read and dropped: the browser sees the answer only after it has sent everything.
    if (length <= largestFile) parts.push(part);
  }
  if (length > largestFile) throw new Refusal(413, 'فایل بزرگ‌تر از ۶۴ مگابایت است.');
  return Buffer.concat(parts);
}

function checkModel(bytes: Buffer) {
  const isModel =
    bytes.length >= 20 &&
    bytes.toString('latin1', 0, 4) === 'glTF' &&
    bytes.readUInt32LE(4) === 2 &&
    bytes.readUInt32LE(8) === bytes.length;
  if (!isModel) throw new Refusal(400, 'این فایل GLB نسخه‌ی ۲ و کامل نیست.');
}

/** Other computers, and pages of other sites in this computer's browser, must not reach the files. */
function checkSender({ socket, headers }: IncomingMessage) {
  const isLocal = /^(::1|(::ffff:)?127\.\d+\.\d+\.\d+)$/.test(socket.remoteAddress ?? '');
  const host = headers.host ?? '';
  const isLocalHost = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(host);
  const isOwnPage = headers.origin === undefined || headers.origin === `http://${host}`;
  if (!isLocal || !isLocalHost || !isOwnPage)
    throw new Refusal(403, 'این درخواست از همین رایانه و همین صفحه نیست.');
}

/** Answers the requests of the rig tool; `onSaved` runs after each changed file. */
export function createCharacterFiles(root: string, onSaved: () => void | Promise<void>) {
  let saving = Promise.resolve();

  async function save(id: string, file: string, request: IncomingMessage) {
    const expected = request.headers['if-match'];
    const bytes = await readBody(request);
    if (!expected) throw new Refusal(428, 'نسخه‌ی فایل در درخواست نیامده است.');
    checkModel(bytes);
    const path = join(root, file);
    const old = await readFile(path);
    if (revisionOf(old) !== expected) {
      throw new Refusal(412, 'فایل بازی از زمان بارگذاری تغییر کرده است؛ کاراکتر را دوباره باز کنید.');
    }
    const time = new Date().toISOString().replace(/[:.]/g, '-');
    const backup = `${backupFolder}/${id}-${time}.glb`;
    await mkdir(join(root, backupFolder), { recursive: true });
    await copyFile(path, join(root, backup));
    await writeFile(`${path}.new`, bytes);
    await rename(`${path}.new`, path);
    await onSaved();
    return { file, backup, revision: revisionOf(bytes) };
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const sendJson = (status: number, body: object) => {
      response.writeHead(status, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' });
      response.end(JSON.stringify(body));
    };
    try {
      checkSender(request);
      const files = await listCharacterFiles(root);
      const id = new URL(request.url ?? '', 'http://localhost').pathname.replace(/^\//, '');
      if (!id && request.method === 'GET') return sendJson(200, { characters: [...files.keys()] });
      const file = files.get(id);
      if (!file) throw new Refusal(404, 'چنین کاراکتری در بازی نیست.');
      if (request.method === 'GET') {
        const bytes = await readFile(join(root, file));
        response.writeHead(200, {
          'Content-Type': 'model/gltf-binary',
          'Cache-Control': 'no-store, no-transform',
          ETag: revisionOf(bytes),
        });
        response.end(bytes);
      } else if (request.method === 'PUT') {
        // One after another, so that two pages cannot both replace the same revision.
        const saved = saving.then(() => save(id, file, request));
        saving = saved.then(
          () => {},
          () => {},
        );
        sendJson(200, await saved);
      } else {
        throw new Refusal(405, 'این درخواست پشتیبانی نمی‌شود.');
      }
    } catch (error) {
      if (!(error instanceof Refusal)) console.error(error);
      const status = error instanceof Refusal ? error.status : 500;
      sendJson(status, { error: error instanceof Error ? error.message : String(error) });
    }
  }
  return answer;
}

/** The games read packed media, not the changed file itself. */
function packMedia(root: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const packing = spawn(process.execPath, ['--import', 'tsx', 'scripts/media/pack.ts'], {
      cwd: root,
      stdio: 'inherit',
    });
    packing.on('error', reject);
    packing.on('exit', (code) => {
      if (code === 0) resolve();
      else reject(new Error('فایل ذخیره شد، اما بسته‌ی رسانه‌های بازی ساخته نشد؛ کاراکتر را دوباره باز کنید.'));
    });
  });
}

export const characterFiles = (): Plugin => ({
  name: 'nuvaro-character-files',
  apply: 'serve',
  configureServer({ config, middlewares }) {
    const answer = createCharacterFiles(config.root, () => packMedia(config.root));
    middlewares.use(endpoint, (request, response) => void answer(request, response));
  },
});
