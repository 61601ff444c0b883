/*
 * Tests the session store as a whole: starting, refreshing, signing in, acting as a bot and
 * changing the profile. The server calls and the socket are mocked, while credentials go through
 * the real storage code into an in-memory IndexedDB, so that the tests can compare the state with
 * what is stored. Before each test the database, the state and the mocks are reset. `hold` keeps
 * an answer back until the test has changed something in the meantime, which is how late responses
 * are produced.
 */
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { UserRecord, UserRole } from '#rules/records/user.ts';
import { closeSocket, getSocket } from '../channel.ts';
import {
  readAdminAuthBackup,
  readAuthToken,
  writeAdminAuthBackup,
  writeAuthToken,
} from '../credentials/authToken.ts';
import { exportDevicePublicKeyJwk } from '../credentials/deviceKey.ts';
import { ApiError } from '../rest/apiError.ts';
import * as rest from '../rest/auth.ts';
import { isSessionUndecided } from './sessionState.ts';
import { sessionStore } from './store.ts';
import { normalizeUser } from './userRecord.ts';

// Vitest moves these calls above the imports, so the store gets the mocked modules as well.
vi.mock('../rest/auth.ts');
vi.mock('../channel.ts');

/**
 * Taken before any test has run. Passing it to `setState` with `true` replaces the whole state
 * instead of merging, so nothing of an earlier test remains.
 */
const freshState = sessionStore.getInitialState();
const session = () => sessionStore.getState();

/**
 * Goes through `normalizeUser` like the users in the store, so that expected and actual records
 * have the same form. The cast allows a record with just the fields that the tests need.
 */
const userOf = (role: UserRole, change: Partial<UserRecord> = {}) =>
  normalizeUser({
    id: `${role}-id`,
    role,
    fullName: role,
    hasCompletedAppTutorial: false,
    ...change,
  } as UserRecord);
const staff = userOf('admin');
const bot = userOf('bot');
const player = userOf('normal');
/**
 * Status 401 counts as a rejection and ends the session. The error below, with status 0, is
 * classified as a network failure, after which the session stays.
 */
const rejected = new ApiError('Invalid or expired auth token', 401);
const unreachable = new ApiError('x', 0);
const challenge = { requestId: 'q', expiresAt: '', resendAvailableAt: '', maskedPhone: '09…' };

/** A response that the test resolves. */
function hold<Value>() {
  // The empty functions only give `settle` its type. A promise runs its executor at once, so the
  // real ones are in place before the return.
  let settle = { answer: (_value: Value) => {}, fail: (_error: unknown) => {} };
  const promise = new Promise<Value>((answer, fail) => {
    settle = { answer, fail };
  });
  return { promise, ...settle };
}

/**
 * The stored token, then the token of the staff backup: ['bot', 'staff'] while acting as a bot,
 * ['staff', null] after the return.
 */
const stored = async () => [await readAuthToken(), (await readAdminAuthBackup())?.token ?? null];

beforeEach(() => {
  vi.resetAllMocks();
  globalThis.indexedDB = new IDBFactory();
  sessionStore.setState(freshState, true);
  // The reset has removed all mocked answers. `reportAppEntry` and `logout` call `catch` on these
  // two results, so without a promise they would throw.
  vi.mocked(rest.postAuthAppEntry).mockResolvedValue({});
  vi.mocked(rest.postAuthLogout).mockResolvedValue({});
});

/**
 * Signs in as a reload would, from a stored token, and uses up one answer of `getAuthMe`.
 */
async function signInAs(user: UserRecord, token: string) {
  await writeAuthToken(token);
  vi.mocked(rest.getAuthMe).mockResolvedValueOnce(user);
  await session().bootstrap();
}

/**
 * Leaves the token "bot" in the state and in storage, with the staff session as its backup.
 */
async function actAsBot() {
  await signInAs(staff, 'staff');
  vi.mocked(rest.postAdminBotImpersonate).mockResolvedValueOnce({ token: 'bot', user: bot });
  await session().impersonateBot('b1');
}

describe('start', () => {
  it('without a token asks nobody', async () => {
    await session().bootstrap();
    expect(session()).toMatchObject({ status: 'anonymous', error: null, token: null });
    expect(rest.getAuthMe).not.toHaveBeenCalled();
  });

  // The last column is the token that should be left in storage: none after a rejection, the same
  // one after a network failure.
  it.each([
    ['an ended session', rejected, { status: 'anonymous', errorKind: 'session_invalid', token: null }, null],
    ['no network', unreachable, { status: 'anonymous', errorKind: 'network', token: 't' }, 't'],
  ])('with %s', async (_name, failure, state, token) => {
    await writeAuthToken('t');
    vi.mocked(rest.getAuthMe).mockRejectedValue(failure);
    await session().bootstrap();
    expect(session()).toMatchObject(state);
    // `bootstrap` does not wait for the token's deletion, so the check is repeated until it holds.
    await vi.waitFor(async () => expect(await readAuthToken()).toBe(token));
  });

  it('stays undecided while another page locks the database, and writes nothing by itself', async () => {
    await writeAuthToken('t');
    vi.mocked(rest.getAuthMe).mockResolvedValue(player);
    // Every access to the database opens a transaction, so its mode shows whether a plain start
    // writes. It must not, although `dropStaffBackup` is called on the way.
    const openings = vi.spyOn(IDBDatabase.prototype, 'transaction');
    await session().bootstrap();
    expect(session().status).toBe('authenticated');
    expect(openings.mock.calls.filter(([, mode]) => mode === 'readwrite')).toEqual([]);

    // Stands for a reload: the state is new, but the token is still stored.
    sessionStore.setState(freshState, true);
    // Just the timeouts are faked; everything else that the storage code and promises depend on
    // runs as usual.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    // A request that never fires an event, as when another page blocks the database. Only a
    // timeout can end this wait, and running the timers brings it about.
    const locked = vi.spyOn(indexedDB, 'open').mockReturnValue({} as IDBOpenDBRequest);
    const start = session().bootstrap();
    await vi.runAllTimersAsync();
    await start;
    vi.useRealTimers();
    expect(session()).toMatchObject({ status: 'idle', errorKind: 'storage_unavailable' });
    expect(isSessionUndecided(session())).toBe(true);

    // The failed start has not deleted the token, so the next one signs in with it and clears the
    // error.
    locked.mockRestore();
    await session().bootstrap();
    expect(session()).toMatchObject({ status: 'authenticated', error: null, token: 't' });
  });

  it('keeps acting as the bot, or returns to the staff account when the bot is gone', async () => {
    await writeAuthToken('bot');
    await writeAdminAuthBackup({ token: 'staff', user: staff });
    vi.mocked(rest.getAuthMe).mockResolvedValueOnce(bot);
    await session().bootstrap();
    expect(session()).toMatchObject({ status: 'authenticated', isImpersonating: true });
    // A staff member's visit as a bot is not reported as an app entry of the bot.
    expect(rest.postAuthAppEntry).not.toHaveBeenCalled();

    // The first answer refuses the bot's token; the second goes to `restoreStaffSession`, which
    // asks with the token of the backup.
    vi.mocked(rest.getAuthMe).mockRejectedValueOnce(rejected).mockResolvedValueOnce(staff);
    await session().bootstrap();
    expect(session()).toMatchObject({ status: 'authenticated', token: 'staff', isImpersonating: false });
    expect(await stored()).toEqual(['staff', null]);
  });
});

describe('refresh', () => {
  it('keeps a tutorial that the page has finished', async () => {
    await signInAs(player, 't');
    session().updateUser({ hasCompletedAppTutorial: true });
    // The server still says false for the tutorial, but gives 9 gems. The result takes the gems
    // from the answer and the finished tutorial from the page.
    vi.mocked(rest.getAuthMe).mockResolvedValueOnce({ ...player, gem: 9 });
    await session().refreshCurrentUser();
    expect(session().user).toMatchObject({ gem: 9, hasCompletedAppTutorial: true });
  });

  it('keeps the user when the server is out of reach, not when it refuses', async () => {
    await signInAs(player, 't');
    // Answers the two refreshes below in this order. `toBe` checks that the very same error
    // reaches the caller.
    vi.mocked(rest.getAuthMe).mockRejectedValueOnce(unreachable).mockRejectedValueOnce(rejected);
    await expect(session().refreshCurrentUser()).rejects.toBe(unreachable);
    expect(session()).toMatchObject({
      status: 'authenticated',
      errorKind: 'network',
      user: { id: player.id },
    });
    await expect(session().refreshCurrentUser()).rejects.toBe(rejected);
    expect(session()).toMatchObject({ status: 'anonymous', errorKind: 'session_invalid', user: null });
  });

  it.each([
    ['answer', (late: ReturnType<typeof hold<UserRecord>>) => late.answer(staff)],
    ['refusal', (late: ReturnType<typeof hold<UserRecord>>) => late.fail(rejected)],
  ])('drops a late %s after a switch to a bot', async (_name, settle) => {
    await signInAs(staff, 'staff');
    // This answer belongs to the staff account but arrives once the bot's session has begun. Both
    // rows must end alike: the refresh resolves quietly and changes neither the state nor the
    // storage, even when the late response is a refusal.
    const late = hold<UserRecord>();
    vi.mocked(rest.getAuthMe).mockReturnValueOnce(late.promise);
    const refresh = session().refreshCurrentUser();
    vi.mocked(rest.postAdminBotImpersonate).mockResolvedValueOnce({ token: 'bot', user: bot });
    await session().impersonateBot('b1');
    settle(late);
    await refresh;
    expect(session()).toMatchObject({ token: 'bot', isImpersonating: true, user: { role: 'bot' } });
    expect(await stored()).toEqual(['bot', 'staff']);
  });

  it('asks again when something has changed during the request', async () => {
    await signInAs(player, 't');
    const late = hold<UserRecord>();
    vi.mocked(rest.getAuthMe)
      .mockReturnValueOnce(late.promise)
      .mockResolvedValueOnce({ ...player, gem: 70, xp: 5 });
    const refresh = session().refreshCurrentUser();
    // The first call came from `signInAs`, so the second is the refresh. The change below has to
    // happen while that request is open.
    await vi.waitFor(() => expect(rest.getAuthMe).toHaveBeenCalledTimes(2));
    session().updateUser({ gem: 70 });
    const seenGems: (number | undefined)[] = [];
    const stopWatching = sessionStore.subscribe(({ user }) => seenGems.push(user?.gem));
    // The late answer says 10 gems, but `updateUser` has replaced the user since. The loop asks
    // again and gets 70 gems and 5 xp.
    late.answer({ ...player, gem: 10 });
    await refresh;
    stopWatching();
    expect(session().user).toMatchObject({ gem: 70, xp: 5 });
    // One update in all: the outdated 10 was not shown even for a moment.
    expect(seenGems).toEqual([70]);
  });

  it('waits for a picture that is being saved', async () => {
    await signInAs(player, 't');
    const saved = hold<UserRecord>();
    vi.mocked(rest.patchAuthProfile).mockReturnValueOnce(saved.promise);
    // The server's record in this test; it gets the picture when the save is answered. A refresh
    // that did not wait would read the record without it.
    let stored = player;
    vi.mocked(rest.getAuthMe).mockImplementation(async () => stored);
    // The order matters: the update registers its save synchronously, so the refresh that follows
    // already finds it and waits.
    const update = session().updateAvatar('new');
    const refresh = session().refreshCurrentUser();
    const pictures = new Set<string | null | undefined>();
    const stopWatching = sessionStore.subscribe(({ user }) => pictures.add(user?.avatarUrl));
    // Answers in a later task, by which time a refresh that did not wait would have finished.
    setTimeout(() => {
      stored = { ...player, avatarUrl: 'new' };
      saved.answer(stored);
    });
    await Promise.all([update, refresh]);
    stopWatching();
    // The watcher starts after the picture is first shown, so any other value here would be a jump
    // back to the old one.
    expect([...pictures]).toEqual(['new']);
  });

  it('does not bring back a user who has signed out', async () => {
    await signInAs(player, 't');
    const late = hold<UserRecord>();
    vi.mocked(rest.getAuthMe).mockReturnValueOnce(late.promise);
    const refresh = session().refreshCurrentUser();
    // Signing out starts a new session number while the refresh is still waiting, so its answer is
    // dropped.
    await session().logout();
    late.answer(player);
    await refresh;
    expect(session()).toMatchObject({ status: 'anonymous', user: null, token: null });
  });

  it('that is refused leaves the newer session of another tab', async () => {
    await signInAs(player, 'old');
    // Stands for another tab that has signed in since. This page still holds "old".
    await writeAuthToken('newer');
    vi.mocked(rest.getAuthMe).mockRejectedValueOnce(rejected);
    await expect(session().refreshCurrentUser()).rejects.toBe(rejected);
    // After the refusal the state has no token, so these two sign-outs have none to name and must
    // not remove a token that is not theirs.
    session().setAnonymous();
    await session().logout();
    expect(session()).toMatchObject({ status: 'anonymous', token: null });
    expect(await readAuthToken()).toBe('newer');
  });
});

describe('sign-in', () => {
  // Runs after the outer setup, so each test here begins with a pending challenge. The request
  // also empties `wrongCodes`, which lives outside the state and is not covered by its reset.
  beforeEach(async () => {
    vi.mocked(rest.postAuthLogin).mockResolvedValue(challenge);
    await session().requestLoginOtp('0912');
  });

  it('signs in a known number', async () => {
    vi.mocked(rest.postAuthVerifyOtp).mockResolvedValue({ token: 't', user: player });
    await session().verifyOtp('123456');
    expect(session()).toMatchObject({ status: 'authenticated', token: 't', pendingChallenge: null });
    expect(await readAuthToken()).toBe('t');
    // The comparison is exact: a key with further fields, such as the private `d`, would fail
    // here.
    expect(rest.postAuthVerifyOtp).toHaveBeenCalledWith({
      requestId: 'q',
      code: '123456',
      publicKeyJwk: { kty: 'EC', crv: 'P-256', x: expect.any(String), y: expect.any(String) },
    });
  });

  it('registers a new one, and lets a failed name be sent again', async () => {
    const registration = { requestId: 'q2', onboardingToken: 'o' };
    vi.mocked(rest.postAuthVerifyOtp).mockResolvedValue({ needsProfile: true, ...registration });
    await session().verifyOtp('123456');
    expect(session()).toMatchObject({ status: 'anonymous', pendingRegistration: registration });
    // The name is refused first and accepted second. The first error is not about an expired
    // registration, so `pendingRegistration` has to survive it.
    vi.mocked(rest.postAuthCompleteRegistration)
      .mockRejectedValueOnce(new ApiError('Full name is invalid', 400))
      .mockResolvedValueOnce({ token: 't', user: player });
    await expect(session().completeRegistration({ fullName: '' })).rejects.toThrow();
    expect(session()).toMatchObject({ error: 'Full name is invalid', pendingRegistration: registration });
    await session().completeRegistration({ fullName: 'سارا' });
    expect(session()).toMatchObject({ status: 'authenticated', pendingRegistration: null });
  });

  it('begins with the phone number again when the registration has expired', async () => {
    // Merged into the state, which skips the verification. The message below begins with the words
    // that `completeRegistration` looks for.
    sessionStore.setState({ pendingRegistration: { requestId: 'q2', onboardingToken: 'o' } });
    const expired = new ApiError('Registration session is invalid or has expired', 400);
    vi.mocked(rest.postAuthCompleteRegistration).mockRejectedValueOnce(expired);
    await expect(session().completeRegistration({ fullName: 'سارا' })).rejects.toBe(expired);
    expect(session()).toMatchObject({
      error: expired.message,
      pendingRegistration: null,
      pendingChallenge: null,
    });
  });

  // The waiting time comes from the error's own field in the first row (30) and is read from its
  // message in the second (45). The third names none, which gives null.
  it.each([
    [new ApiError('Too many OTP verification attempts', 429, 30), 30],
    [new ApiError('Try again in 45 seconds', 400), 45],
    [new ApiError('Invalid OTP code', 400), null],
  ])('keeps the challenge after %s', async (failure, errorRetryAfter) => {
    vi.mocked(rest.postAuthVerifyOtp).mockRejectedValue(failure);
    await expect(session().verifyOtp('1')).rejects.toBe(failure);
    expect(session()).toMatchObject({ pendingChallenge: challenge, error: failure.message, errorRetryAfter });
  });

  it('stores a granted sign-in later when the storage was full', async () => {
    // Done while storage still works, so that the failure below falls on storing the token and not
    // on the device key.
    await exportDevicePublicKeyJwk();
    vi.mocked(rest.postAuthVerifyOtp).mockResolvedValueOnce({ token: 't', user: player });
    // Every write fails as it does when the browser's quota is used up, which must be reported as
    // `storage_full`.
    const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('No room', 'QuotaExceededError');
    });
    await expect(session().verifyOtp('123456')).rejects.toThrow();
    expect(session()).toMatchObject({ status: 'anonymous', errorKind: 'storage_full' });
    put.mockRestore();
    // The same request and code give the same step, "q:123456", so the kept answer is stored. The
    // server has therefore been asked once in all.
    await session().verifyOtp('123456');
    expect(session()).toMatchObject({ status: 'authenticated', token: 't' });
    expect(rest.postAuthVerifyOtp).toHaveBeenCalledTimes(1);
  });

  it('sends a wrong code only once, and an unanswered one again', async () => {
    vi.mocked(rest.postAuthVerifyOtp).mockRejectedValue(new ApiError('Invalid OTP code', 400));
    for (let attempt = 0; attempt < 2; attempt++) {
      await expect(session().verifyOtp('111111')).rejects.toThrow('Invalid OTP code');
      expect(session().error).toBe('Invalid OTP code');
    }
    // The second try with 111111 failed in the client, with the same message as the server's.
    expect(rest.postAuthVerifyOtp).toHaveBeenCalledTimes(1);
    vi.mocked(rest.postAuthVerifyOtp).mockRejectedValue(unreachable);
    for (let attempt = 0; attempt < 2; attempt++) {
      await expect(session().verifyOtp('222222')).rejects.toBe(unreachable);
    }
    // An unreachable server has not judged the code, so 222222 is sent both times: one call from
    // before and two more.
    expect(rest.postAuthVerifyOtp).toHaveBeenCalledTimes(3);
    await session().requestLoginOtp('0912');
    // After a new request 111111 counts as untried. The network error shows that it was sent; a
    // remembered code would have failed as invalid.
    await expect(session().verifyOtp('111111')).rejects.toBe(unreachable);
  });
});

describe('acting as a bot', () => {
  it('ends with a sign-out that returns to the staff account', async () => {
    await actAsBot();
    vi.mocked(rest.postAuthExitImpersonation).mockResolvedValue({ token: 'staff2', user: staff });
    // Acting as a bot, a sign-out is an exit: the result tells the caller that the staff account
    // is back.
    expect(await session().logout()).toBe('restored_admin');
    expect(session()).toMatchObject({ token: 'staff2', isImpersonating: false });
    expect(await stored()).toEqual(['staff2', null]);
    // The start opens no socket here; switching to the bot and returning each open one with their
    // own token.
    expect(vi.mocked(getSocket).mock.calls).toEqual([['bot'], ['staff2']]);
  });

  it('ends once for two taps', async () => {
    await actAsBot();
    // A second request would be refused, as the bot's session has ended by then. Both calls must
    // share the first one.
    vi.mocked(rest.postAuthExitImpersonation)
      .mockResolvedValueOnce({ token: 'staff2', user: staff })
      .mockRejectedValue(rejected);
    await Promise.all([session().exitImpersonation(), session().exitImpersonation()]);
    expect(session()).toMatchObject({ token: 'staff2', isImpersonating: false });
  });

  it('goes on after a look at the staff account in another tab', async () => {
    await signInAs(staff, 'staff');
    // Answers the refresh below, which still runs with the token "staff".
    vi.mocked(rest.getAuthMe).mockResolvedValueOnce(staff);
    // The other tab has stored the bot's token since.
    await writeAuthToken('bot');
    await writeAdminAuthBackup({ token: 'staff', user: staff });
    await session().refreshCurrentUser();
    // `dropStaffBackup` finds "bot" stored instead of this page's token and leaves the backup,
    // which the other tab needs for its way back.
    expect(await stored()).toEqual(['bot', 'staff']);
  });

  it('falls back to the kept session, else signs out', async () => {
    await actAsBot();
    vi.mocked(rest.postAuthExitImpersonation).mockRejectedValue(rejected);
    // With the exit refused, this answers the check of the backup's token, and the old staff
    // session goes on under "staff".
    vi.mocked(rest.getAuthMe).mockResolvedValueOnce(staff);
    await session().exitImpersonation();
    expect(session()).toMatchObject({ token: 'staff', isImpersonating: false });

    await actAsBot();
    // Now the backup is refused too, so no account is left to return to and the sign-out ends as
    // anonymous with an error.
    vi.mocked(rest.getAuthMe).mockRejectedValueOnce(rejected);
    expect(await session().logout()).toBe('anonymous');
    expect(session()).toMatchObject({ status: 'anonymous', errorKind: 'session_invalid' });
    expect(closeSocket).toHaveBeenCalled();
  });

  it('is for staff only', async () => {
    await expect(session().impersonateBot('b1')).rejects.toThrow('Not authenticated');
    await signInAs(player, 't');
    await expect(session().impersonateBot('b1')).rejects.toThrow('فقط ادمین');
    // The refusal comes before any change, so the player's session goes on and no error is set.
    expect(session()).toMatchObject({ token: 't', error: null });
  });
});

describe('own profile', () => {
  it('shows a new picture at once and takes it back when the server refuses', async () => {
    await signInAs(userOf('normal', { avatarUrl: 'old' }), 't');
    const answer = hold<UserRecord>();
    vi.mocked(rest.patchAuthProfile).mockReturnValueOnce(answer.promise);
    const update = session().updateAvatar(' new ');
    // Checked without waiting: the trimmed address is in the state before the server has answered.
    expect(session().user?.avatarUrl).toBe('new');
    // A change during the save. Restoring the whole earlier user would lose these 70 gems;
    // restoring the picture alone keeps them.
    session().updateUser({ gem: 70 });
    answer.fail(new ApiError('Too large', 413));
    await expect(update).rejects.toThrow('Too large');
    expect(session()).toMatchObject({ error: 'Too large', user: { avatarUrl: 'old', gem: 70 } });
  });

  // Milliseconds from now, the stored reason, and the text expected in the block. A blank reason
  // is replaced by a general text, and a time that has passed gives no block.
  it.each([
    [60_000, ' ', 'توسط ناظر'],
    [60_000, 'فحاشی', 'فحاشی'],
    [-1, 'فحاشی', null],
  ])('is shut out until %i ms from now for "%s"', async (offset, timeoutReason, message) => {
    const timeoutUntil = new Date(Date.now() + offset).toISOString();
    await signInAs(userOf('normal', { timeoutUntil, timeoutReason }), 't');
    // For the last row `message` is null, so the whole expression is null and the block itself
    // must be null.
    expect(session().timeoutBlock).toEqual(
      message && {
        message: expect.stringContaining(message),
        timeoutUntil,
        timeoutReason: expect.stringContaining(message),
      },
    );
  });
});
