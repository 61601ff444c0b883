/*
 * Turns the stored token into a signed-in state when the app starts, and later reloads the user.
 * Both paths ask the server for the user, find out whether a staff member is acting as a bot, and
 * build the state from that. On failure `findEnd` decides: a lost connection keeps the token, a
 * rejection tries the kept staff session before signing out, and a device that cannot sign proofs
 * is signed out directly. Checks of `watchSession` after awaiting drop answers for an account that
 * has been left.
 */
import { appVersion } from '#media/platform.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { getSocket } from '../channel.ts';
import { deleteAdminAuthBackup, deleteAuthToken, readAuthToken } from '../credentials/authToken.ts';
import { deviceAuthMessages } from '../credentials/deviceAuthError.ts';
import { getAppSource } from '../paymentChannel.ts';
import { ApiError } from '../rest/apiError.ts';
import { getAuthMe, postAuthAppEntry } from '../rest/auth.ts';
import { forgetChallenge, readKeptChallenge } from './keptChallenge.ts';
import { waitForPictureSave } from './profile.ts';
import {
  buildAuthenticatedState,
  classifySessionError,
  noError,
  type SessionAccess,
  type SessionErrorInfo,
  signedOutState,
  startNewSession,
  watchSession,
} from './sessionState.ts';
import { dropStaffBackup, isImpersonatingBot, restoreStaffSession } from './staffBackup.ts';
import { computeTimeoutBlock } from './userRecord.ts';

/** Reports the client's version to the server, in the background. */
export function reportAppEntry(token: string) {
  postAuthAppEntry(token, { version: appVersion, source: getAppSource() }).catch(() => undefined);
}

export const isAuthRejection = (error: unknown): boolean =>
  error instanceof ApiError && (error.statusCode === 401 || error.statusCode === 403);

const credentialKinds = ['storage_full', 'storage_unavailable', 'device_key', 'webcrypto_unavailable'];

/** Why the session has to end: the server rejects it, or the device cannot sign proofs. Null when it can continue. */
function findEnd(error: unknown, { kind }: SessionErrorInfo): 'rejected' | 'credentials' | null {
  // Checked first, because a rejection is the case in which the staff backup is tried. An
  // unreachable server matches neither line and gives null, so the session stays.
  if (isAuthRejection(error) || kind === 'session_invalid') return 'rejected';
  return credentialKinds.includes(kind) ? 'credentials' : null;
}

const signedOutWith = ({ message, kind }: SessionErrorInfo) => ({
  ...signedOutState,
  error: message,
  errorKind: kind,
});

export const createRestoreActions = ({ get, set }: SessionAccess) => ({
  /** Restores the stored session when the app starts. It stays "idle", with an error, when it cannot be read now. */
  async bootstrap(): Promise<void> {
    set({ error: null, errorKind: null, pendingChallenge: null, pendingRegistration: null });
    const isSameSession = watchSession();
    const token = await readAuthToken();
    if (!isSameSession()) return;
    // `undefined` stands for storage that could not be read, unlike a missing token below. Nothing
    // is deleted, so a later start can still find the session.
    if (token === undefined) {
      set({ status: 'idle', error: deviceAuthMessages.storageUnavailable, errorKind: 'storage_unavailable' });
      return;
    }
    set({ status: 'loading' });
    if (!token) {
      await deleteAdminAuthBackup();
      // A code may have been requested before a reload; with its challenge back in the state, the
      // code can still be entered.
      if (isSameSession()) set({ ...signedOutState, pendingChallenge: readKeptChallenge() });
      return;
    }
    forgetChallenge();
    // Set before the user is known, so that `useIsSignedIn` is already true during the request.
    set({ token });
    try {
      const user = await getAuthMe(token);
      // At the start nothing is known about impersonation, hence false: for a bot the stored
      // backup decides.
      const isImpersonating = await isImpersonatingBot(user, false);
      if (!isSameSession()) return;
      if (!isImpersonating) {
        await dropStaffBackup(token);
        reportAppEntry(token);
      }
      if (isSameSession()) set(buildAuthenticatedState(user, token, isImpersonating));
    } catch (error) {
      if (!isSameSession()) return;
      const failure = classifySessionError(error, 'بازیابی نشست ورود ناموفق بود');
      const end = findEnd(error, failure);
      if (!end) {
        // The token stays in the state. Without a loaded user this gives "anonymous" with a token,
        // which `isSessionUndecided` counts as undecided and not as signed out.
        set({
          status: get().user ? 'authenticated' : 'anonymous',
          pendingChallenge: null,
          pendingRegistration: null,
          error: failure.message,
          errorKind: failure.kind,
          errorRetryAfter: null,
        });
        return;
      }
      startNewSession();
      const staff = end === 'rejected' ? await restoreStaffSession() : null;
      if (staff) {
        reportAppEntry(staff.token);
        set(buildAuthenticatedState(staff.user, staff.token));
        return;
      }
      // The token is passed along so that a newer one, stored by another tab, is left alone.
      void deleteAuthToken(token);
      await deleteAdminAuthBackup();
      set(signedOutWith(failure));
    }
  },

  /** Reloads the user, for example after matches and purchases. */
  async refreshCurrentUser(): Promise<void> {
    const isSameSession = watchSession();
    const token = get().token ?? (await readAuthToken());
    if (!isSameSession()) return;
    if (!token) {
      startNewSession();
      const failure = classifySessionError(
        new Error('Auth token is missing'),
        'نشست ورود پیدا نشد. لطفاً دوباره وارد شوید.',
      );
      set(signedOutWith(failure));
      throw new Error(failure.message);
    }
    try {
      let user: UserRecord;
      let isImpersonating: boolean;
      let shown: UserRecord | null;
      do {
        // Asked during a save, the server could answer with the old picture, and the page would
        // jump back to it.
        await waitForPictureSave();
        // Compared by identity after the request. `updateUser` replaces the object, so a change to
        // 70 gems during the request makes the loop discard an answer that still says 10 and ask
        // again.
        shown = get().user;
        user = await getAuthMe(token);
        isImpersonating = await isImpersonatingBot(user, get().isImpersonating);
        if (!isSameSession()) return;
        if (!isImpersonating) await dropStaffBackup(token);
        // Dropping the backup is awaited as well, and the account may have changed in that time.
        if (!isSameSession()) return;
        // The response may be older than a change that was made during the request.
      } while (get().user !== shown);
      // The user may have finished the tutorial on this page during the request.
      const hasCompletedAppTutorial = get().user?.hasCompletedAppTutorial || user.hasCompletedAppTutorial;
      set(buildAuthenticatedState({ ...user, hasCompletedAppTutorial }, token, isImpersonating));
    } catch (error) {
      if (!isSameSession()) return;
      const failure = classifySessionError(error, 'بروزرسانی نشست ورود ناموفق بود');
      const end = findEnd(error, failure);
      if (!end) {
        // The user on the page is kept and the error is set beside it; the rethrow tells the
        // caller that nothing was reloaded.
        set({
          ...noError,
          status: get().user ? 'authenticated' : 'anonymous',
          token,
          pendingChallenge: null,
          pendingRegistration: null,
          timeoutBlock: computeTimeoutBlock(get().user),
          error: failure.message,
          errorKind: failure.kind,
        });
        throw error;
      }
      startNewSession();
      const staff = end === 'rejected' ? await restoreStaffSession() : null;
      if (staff) {
        set(buildAuthenticatedState(staff.user, staff.token));
        // The page is already running at this point, so its socket has to go over to the staff
        // token too.
        getSocket(staff.token);
        return;
      }
      void deleteAuthToken(token);
      set(signedOutWith(failure));
      throw error;
    }
  },
});
