import type { UserId } from '#rules/records/ids.ts';
import type { UserRecord } from '#rules/records/user.ts';

/** Holds the id of the last user who finished the tutorial on this device. */
const storageKey = 'nuvaro.appTutorial.done';

export function isAppTutorialMarkedDone(userId: UserId): boolean {
  try {
    return userId !== '' && localStorage.getItem(storageKey) === userId;
  } catch {
    return false;
  }
}

export function markAppTutorialDone(userId: UserId) {
  try {
    localStorage.setItem(storageKey, userId);
  } catch {
    // The server stores it too.
  }
}

/** True for a new player who has not seen the tutorial of the first match. */
export const needsAppTutorial = (
  user: Pick<UserRecord, 'id' | 'role' | 'hasCompletedAppTutorial'> | null | undefined,
): boolean => user?.role === 'normal' && !user.hasCompletedAppTutorial && !isAppTutorialMarkedDone(user.id);
