import type { UserRecord } from '#rules/records/user.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import {
  deleteAdminAuthBackup,
  readAdminAuthBackup,
  readAuthToken,
  writeAuthToken,
} from '../credentials/authToken.ts';
import { getAuthMe } from '../rest/auth.ts';

/** Whether a staff member is acting as this account. `known` is what this page already knows. */
export async function isImpersonatingBot(user: UserRecord, known: boolean): Promise<boolean> {
  if (user.role !== 'bot') return false;
  return known || isStaffRole((await readAdminAuthBackup())?.user.role);
}

/** For a session that is not a bot's. The backup stays when another tab, whose token is stored then, acts as a bot. */
export async function dropStaffBackup(token: string) {
  if ((await readAuthToken()) === token) await deleteAdminAuthBackup();
}

/** Signs in with the stored staff session; null without one, or when it has ended. */
export async function restoreStaffSession(): Promise<{ token: string; user: UserRecord } | null> {
  const backup = await readAdminAuthBackup();
  if (!backup) return null;
  try {
    const user = await getAuthMe(backup.token);
    if (!isStaffRole(user.role)) return null;
    await writeAuthToken(backup.token);
    return { token: backup.token, user };
  } catch {
    return null;
  } finally {
    await deleteAdminAuthBackup();
  }
}
