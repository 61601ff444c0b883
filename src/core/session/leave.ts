/*
 * Moves the session from one account to another: into a bot's account, back to the staff member's
 * own, or out altogether. The staff session is backed up before the bot's token replaces it; the
 * way back asks the server first and falls back on that backup. Leaving starts a new session
 * number, so that answers to older requests are ignored. On the way in and back, the token is
 * stored before the state shows the account.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { UserRecord } from '#rules/records/user.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { closeSocket, getSocket } from '../channel.ts';
import {
  deleteAdminAuthBackup,
  deleteAuthToken,
  readAdminAuthBackup,
  writeAdminAuthBackup,
  writeAuthToken,
} from '../credentials/authToken.ts';
import { postAdminBotImpersonate, postAuthExitImpersonation, postAuthLogout } from '../rest/auth.ts';
import { dropRequests } from '../rest/running.ts';
import { clearAndroidCompanionSession, unsubscribeWebPush } from '../wrapper/pushSignOut.ts';
import {
  buildAuthenticatedState,
  type SessionAccess,
  signedOutState,
  startNewSession,
  watchSession,
} from './sessionState.ts';
import { restoreStaffSession } from './staffBackup.ts';
import { normalizeUser } from './userRecord.ts';

/** Actions that leave the current account: for a bot's, back to the staff member's own, or signed out. */
export function createLeaveActions({ get, set }: SessionAccess) {
  function enterAs(user: UserRecord, token: string, isImpersonating = false) {
    set(buildAuthenticatedState(user, token, isImpersonating));
    getSocket(token);
  }

  // For a bot's session that cannot be turned back into a staff session: signs out and leaves
  // `message` as the reason.
  async function endWith(message: string) {
    startNewSession();
    // The token is read from the state here, before `signedOutState` below clears it.
    void deleteAuthToken(get().token);
    await deleteAdminAuthBackup();
    closeSocket();
    set({ ...signedOutState, error: message, errorKind: 'session_invalid' });
  }

  async function impersonateBot(botId: UserId): Promise<void> {
    const { token, user, isImpersonating } = get();
    if (!token || !user) throw new Error('Not authenticated');
    if (!isStaffRole(user.role)) throw new Error('فقط ادمین یا ناظر می‌تواند وارد اکانت ربات شود');
    const isSameSession = watchSession();
    const bot = await postAdminBotImpersonate(botId, token);
    // The account may have changed while the server was answering. The bot's token is then dropped
    // before anything is stored.
    if (!isSameSession()) throw new Error('Not authenticated');
    startNewSession();
    // `restoreStaffSession` signs in from this backup, so it has to be written before the bot's
    // token takes the place of the staff token.
    if (!isImpersonating) await writeAdminAuthBackup({ token, user: normalizeUser(user) });
    await writeAuthToken(bot.token);
    enterAs(bot.user, bot.token, true);
  }

  async function returnToStaff(): Promise<void> {
    const { token, user, isImpersonating } = get();
    if (user?.role !== 'bot') return;
    // The state may not know of the impersonation, so a staff member in the stored backup counts
    // as well.
    if (!isImpersonating && !isStaffRole((await readAdminAuthBackup())?.user.role)) return;
    if (!token) return endWith('نشست ربات نامعتبر است.');
    startNewSession();
    dropRequests(token);
    try {
      const staff = await postAuthExitImpersonation(token);
      if (!isStaffRole(staff.user.role)) return await endWith('بازگشت به حساب قبلی رد شد.');
      startNewSession();
      await writeAuthToken(staff.token);
      await deleteAdminAuthBackup();
      enterAs(staff.user, staff.token);
    } catch {
      // Also reached when storing the new staff token fails, not just when the server refuses.
      startNewSession();
      const staff = await restoreStaffSession();
      if (staff) return enterAs(staff.user, staff.token);
      await postAuthLogout(token).catch(() => undefined);
      await endWith('خروج از حالت سوئیچ ناموفق بود. دوباره وارد شوید.');
    }
  }

  let running: Promise<void> | null = null;

  /** A second call waits for the first: the server ends the bot's session once. */
  function exitImpersonation(): Promise<void> {
    // Reset after a failure too, so that a later call starts a new exit instead of getting the old
    // promise.
    running ??= returnToStaff().finally(() => {
      running = null;
    });
    return running;
  }

  /** Signs out; a staff member who acts as a bot returns to his own account instead. */
  async function logout(): Promise<'restored_admin' | 'anonymous'> {
    const { token, isImpersonating } = get();
    if (isImpersonating) {
      await exitImpersonation();
      // The exit reports its outcome through the state alone: `endWith` leaves it anonymous,
      // `enterAs` authenticated.
      const { status, user } = get();
      return status === 'authenticated' && isStaffRole(user?.role) ? 'restored_admin' : 'anonymous';
    }
    // Requests still in progress would be refused from here on; their errors must be ignored.
    startNewSession();
    if (token) {
      // These two steps are given the token, so they come before `postAuthLogout` ends it.
      await unsubscribeWebPush(token);
      await clearAndroidCompanionSession(token);
      dropRequests(token);
      await postAuthLogout(token).catch(() => undefined);
    }
    startNewSession();
    void deleteAuthToken(token);
    await deleteAdminAuthBackup();
    closeSocket();
    set(signedOutState);
    return 'anonymous';
  }

  /** The session was ended elsewhere, so the server needs no request. */
  function setAnonymous() {
    startNewSession();
    void deleteAuthToken(get().token);
    void deleteAdminAuthBackup();
    set(signedOutState);
  }

  return { impersonateBot, exitImpersonation, logout, setAnonymous };
}
