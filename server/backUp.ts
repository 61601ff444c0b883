// npm run back-up -- <new folder> [--data <folder>]
import { existsSync } from 'node:fs';
import { copyFile, mkdir, readdir, rename, rm, stat } from 'node:fs/promises';
import { join, resolve, sep } from 'node:path';
import Database from 'better-sqlite3';
import { databasePath } from './store.ts';
import { runCommand } from './terminalCommand.ts';

/** What a server makes anew, and the database with its log, which a plain copy would tear. */
const leftOut = ['drafts', 'previews', 'running.lock', 'nuvaro.sqlite'];

async function copy(source: string, target: string) {
  try {
    if (!(await stat(source)).isDirectory()) return await copyFile(source, target);
    await mkdir(target);
    for (const name of await readdir(source)) await copy(join(source, name), join(target, name));
  } catch (error) {
    // What was deleted since its folder was read is no fault.
    if (existsSync(source)) throw error;
  }
}

/** Copies the data folder while its server runs. The target appears once it is complete. */
async function backUp(dataFolder: string, target: string) {
  if (!existsSync(databasePath(dataFolder))) throw new Error(`There is no database in ${dataFolder}.`);
  if (existsSync(target)) throw new Error(`${target} exists already. Name a new folder.`);
  if (target.startsWith(dataFolder + sep)) throw new Error('Name a folder outside the data folder.');
  const draft = `${target}.part`;
  const clear = () => rm(draft, { recursive: true, force: true });
  // A backup that was killed has left it.
  await clear();
  try {
    await mkdir(draft, { recursive: true, mode: 0o700 });
    const database = new Database(databasePath(dataFolder));
    // One statement reads one state of the database, and the server can write meanwhile.
    database.prepare('VACUUM INTO ?').run(databasePath(draft));
    database.close();
    // Only now, so that every file that the database names is there.
    for (const name of await readdir(dataFolder)) {
      if (leftOut.some((other) => name.startsWith(other))) continue;
      await copy(join(dataFolder, name), join(draft, name));
    }
    await rename(draft, target);
  } finally {
    await clear();
  }
}

await runCommand('npm run back-up -- <new folder> [--data <folder>]', async (folder, dataFolder) => {
  const target = resolve(folder);
  await backUp(dataFolder, target);
  return `Backed up to ${target}.`;
});
