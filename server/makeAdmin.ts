// npm run make-admin -- <phone> [--data <folder>]
import { existsSync } from 'node:fs';
import { readPhone } from './players/phone.ts';
import type { AdminGrant, User } from './store/accounts.ts';
import { openDatabase } from './store/database.ts';
import { databasePath } from './store.ts';
import { runCommand } from './terminalCommand.ts';

/** Reads users until it finds him, as opening the store would load everything that players have. */
function makeAdmin(typedPhone: string, dataFolder: string): string {
  const phone = readPhone(typedPhone);
  const path = databasePath(dataFolder);
  // A wrong folder is reported here, before a database is opened.
  if (!existsSync(path)) throw new Error(`There is no database in ${dataFolder}. Start the server first.`);
  const { close, diskCollection } = openDatabase(path);
  try {
    for (const user of diskCollection<User>('users', () => 0, {}).all()) {
      if (user.phone !== phone) continue;
      // The id is the phone as `readPhone` returns it, the same form that was just compared with
      // the user's. Running the command again puts the same id.
      diskCollection<AdminGrant>('adminGrants', () => 0, {}).put({ id: phone });
      return user.fullName;
    }
    // Reached only after all users were read without a match, so no grant has been put.
    throw new Error(`${phone} has no account yet. Sign in with it first.`);
  } finally {
    // Runs after the return as well as after an error from the search or the grant.
    close();
  }
}

await runCommand('npm run make-admin -- <phone> [--data <folder>]', (phone, dataFolder) => {
  const name = makeAdmin(phone, dataFolder);
  return `${name} is an administrator. Open pages show it after a reload.`;
});
