// npm run make-admin -- <phone> [--data <folder>]
import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { readPhone } from './players/phone.ts';
import type { AdminGrant, User } from './store/accounts.ts';
import { openDatabase } from './store/database.ts';
import { databasePath } from './store.ts';

/** Reads users until it finds him, as opening the store would load everything that players have. */
function makeAdmin(typedPhone: string, dataFolder: string): string {
  const phone = readPhone(typedPhone);
  const path = databasePath(dataFolder);
  if (!existsSync(path)) throw new Error(`There is no database in ${dataFolder}. Start the server first.`);
  const { close, diskCollection } = openDatabase(path);
  try {
    for (const user of diskCollection<User>('users', () => 0, {}).all()) {
      if (user.phone !== phone) continue;
      diskCollection<AdminGrant>('adminGrants', () => 0, {}).put({ id: phone });
      return user.fullName;
    }
    throw new Error(`${phone} has no account yet. Sign in with it first.`);
  } finally {
    close();
  }
}

try {
  const { positionals, values } = parseArgs({
    allowPositionals: true,
    options: { data: { type: 'string' } },
  });
  const [phone] = positionals;
  if (!phone) throw new Error('Usage: npm run make-admin -- <phone> [--data <folder>]');
  const name = makeAdmin(phone, resolve(values.data ?? process.env.NUVARO_DATA ?? 'data'));
  console.log(`${name} is an administrator. Open pages show it after a reload.`);
} catch (error) {
  console.error(error instanceof Error ? error.message : error);
  process.exit(1);
}
