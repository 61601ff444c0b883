/*
 * Changes the signed-in user's record, on the page and on the server. `updateUser` merges fields
 * into the store at once, while `updateProfile` sends a patch and takes over the user from the
 * answer. `updateAvatar` joins the two and puts the old picture back on failure. Its running save
 * is shared through `pictureSave`, so that a refresh can wait for it.
 */
import type { ProfilePatch } from '#rules/records/account.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { patchAuthProfile } from '../rest/auth.ts';
import { noError, type SessionAccess, watchSession } from './sessionState.ts';
import { computeTimeoutBlock, normalizeUser } from './userRecord.ts';

let pictureSave: Promise<unknown> = Promise.resolve();

/** Until then the server's record lacks the picture that is already shown. */
export const waitForPictureSave = () => pictureSave;

export function createProfileActions({ get, set }: SessionAccess) {
  /** Merges changed fields into the user. */
  function updateUser(patch: Partial<UserRecord>) {
    const { user } = get();
    if (!user) return;
    // The timeout block is derived from the user, so the two are set together.
    const changed = normalizeUser({ ...user, ...patch });
    set({ user: changed, timeoutBlock: computeTimeoutBlock(changed) });
  }

  async function updateProfile(patch: ProfilePatch): Promise<void> {
    const { token } = get();
    if (!token) {
      set({ error: 'Not authenticated', errorKind: 'unknown' });
      throw new Error('Not authenticated');
    }
    const isSameSession = watchSession();
    set({ error: null, errorKind: null });
    try {
      const user = normalizeUser(await patchAuthProfile(token, patch));
      if (isSameSession()) set({ user, timeoutBlock: computeTimeoutBlock(user) });
    } catch (error) {
      const message = error instanceof Error && error.message ? error.message : 'Failed to update profile';
      if (isSameSession()) set({ error: message });
      throw error;
    }
  }

  /** Takes the complete avatar field (comma-joined URLs) and shows it before the server has confirmed it. */
  async function updateAvatar(url: string | null): Promise<void> {
    const avatarUrl = url?.trim() || null;
    const earlier = get().user;
    const isSameSession = watchSession();
    if (earlier) set(noError);
    updateUser({ avatarUrl });
    const save = updateProfile({ avatarUrl });
    // The failure is swallowed in this copy only: whoever waits for the save just needs its end,
    // while the caller gets the error from `save`.
    pictureSave = save.catch(() => undefined);
    try {
      await save;
    } catch (error) {
      // Only the picture is taken back, so that other fields changed during the save, such as
      // gems, stay.
      if (earlier && isSameSession()) updateUser({ avatarUrl: earlier.avatarUrl });
      throw error;
    }
  }

  return { updateUser, updateProfile, updateAvatar };
}
