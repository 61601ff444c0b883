import type { UserRecord } from '#rules/records/user.ts';
import { deleteAuthValue, deleteAuthValueIf, readAuthValue, writeAuthValue } from './authDatabase.ts';

/** The staff session, stored while a staff member acts as a bot. */
export interface AdminAuthBackup {
  token: string;
  user: UserRecord;
}

const readTimeoutMs = 8000;

async function readStoredToken(): Promise<string | null> {
  try {
    const token = await readAuthValue('authToken');
    return typeof token === 'string' && token ? token : null;
  } catch {
    return null;
  }
}

/** Undefined when the database gives no answer in time, as when another page has locked it. */
export async function readAuthToken(): Promise<string | null | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<undefined>((resolve) => {
    timer = setTimeout(() => resolve(undefined), readTimeoutMs);
  });
  const token = await Promise.race([readStoredToken(), timeout]);
  clearTimeout(timer);
  return token;
}

export const writeAuthToken = (token: string) => writeAuthValue('authToken', token);

/**
 * Leaves the token of a newer session that another tab has stored. Never rejects: the server has revoked a token that
 * cannot be deleted here.
 */
export const deleteAuthToken = async (token: string | null): Promise<void> => {
  if (token) await deleteAuthValueIf('authToken', token).catch(() => undefined);
};

function isAdminAuthBackup(value: unknown): value is AdminAuthBackup {
  if (typeof value !== 'object' || value === null) return false;
  if (!('token' in value && typeof value.token === 'string' && value.token)) return false;
  if (!('user' in value && typeof value.user === 'object' && value.user !== null)) return false;
  return 'id' in value.user && typeof value.user.id === 'string';
}

export async function readAdminAuthBackup(): Promise<AdminAuthBackup | null> {
  try {
    const backup = await readAuthValue('adminAuthBackup');
    return isAdminAuthBackup(backup) ? backup : null;
  } catch {
    return null;
  }
}

export const writeAdminAuthBackup = (backup: AdminAuthBackup) => writeAuthValue('adminAuthBackup', backup);

export const deleteAdminAuthBackup = () => deleteAuthValue('adminAuthBackup').catch(() => undefined);
