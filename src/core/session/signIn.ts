/*
 * Signs in by phone number: a code is requested and verified, and a new number then completes a
 * registration. The steps hand over through the store, first with `pendingChallenge` and then with
 * `pendingRegistration`; a step whose predecessor is missing is refused. Both ways in end in
 * `enter`, which stores the token before the state shows the user. `wrongCodes` and `unstored` are
 * kept beside the store and spare the server a known wrong code or a step that it has already
 * granted.
 */
import type { OtpChallenge, SignedInAnswer } from '#rules/records/account.ts';
import type { CodeRequest } from '#rules/rest/auth.ts';
import { deleteAdminAuthBackup, writeAuthToken } from '../credentials/authToken.ts';
import { exportDevicePublicKeyJwk } from '../credentials/deviceKey.ts';
import { getAppSource } from '../paymentChannel.ts';
import { ApiError } from '../rest/apiError.ts';
import {
  postAuthCompleteRegistration,
  postAuthLogin,
  postAuthRegister,
  postAuthVerifyOtp,
} from '../rest/auth.ts';
import { forgetChallenge, keepChallenge, nameAttempt } from './keptChallenge.ts';
import { reportAppEntry } from './restore.ts';
import {
  buildAuthenticatedState,
  classifySessionError,
  noError,
  type SessionAccess,
  type SessionData,
  signedOutState,
  startNewSession,
} from './sessionState.ts';

/**
 * Must equal the server's message word for word, as `isWrongCode` compares it. `verifyOtp` also
 * throws it for a code that it already knows to be wrong.
 */
const wrongCodeMessage = 'Invalid OTP code';

export const isWrongCode = (error: unknown) =>
  error instanceof ApiError && error.message === wrongCodeMessage;

/** Sign-in steps. A failed step keeps the user's entries and rethrows. */
export function createSignInActions({ get, set }: SessionAccess) {
  /** Codes that the server has called wrong; sending one again would use up another attempt. */
  const wrongCodes = new Set<string>();

  // `kept` is spread first, so that this failure's status and error win over those that
  // `signedOutState` brings along.
  function failWith(error: unknown, fallbackText: string, kept: Partial<SessionData>): never {
    const { message, kind, retryAfter } = classifySessionError(error, fallbackText);
    set({ ...kept, status: 'anonymous', error: message, errorKind: kind, errorRetryAfter: retryAfter });
    throw error;
  }

  // Nothing has been sent, so the status and the pending data stay as they are.
  function refuseStep(message: string): never {
    set({ error: message, errorKind: 'unknown', errorRetryAfter: null });
    throw new Error(message);
  }

  async function requestOtp(
    ask: (body: CodeRequest) => Promise<OtpChallenge>,
    phone: string,
    fallbackText: string,
  ) {
    startNewSession();
    set({ ...noError, status: 'loading' });
    try {
      const pendingChallenge = await ask({ phone, attemptId: nameAttempt() });
      // A code that was wrong for the last request may be the right one for this.
      wrongCodes.clear();
      keepChallenge(pendingChallenge);
      set({ ...signedOutState, pendingChallenge });
    } catch (error) {
      failWith(error, fallbackText, signedOutState);
    }
  }

  /** A sign-in that the device could not store. The server would repeat its step for some minutes only. */
  let unstored: { step: string; answer: SignedInAnswer } | null = null;

  async function enter(step: string, answer: SignedInAnswer) {
    const { token, user } = answer;
    startNewSession();
    // Set before the write: when `writeAuthToken` throws, the answer stays here, and repeating the
    // same step stores it without another request.
    unstored = { step, answer };
    await writeAuthToken(token);
    unstored = null;
    forgetChallenge();
    await deleteAdminAuthBackup();
    reportAppEntry(token);
    set(buildAuthenticatedState(user, token));
  }

  return {
    requestLoginOtp: (phone: string) => requestOtp(postAuthLogin, phone, 'ارسال کد ورود ناموفق بود'),

    requestRegisterOtp: (phone: string) => requestOtp(postAuthRegister, phone, 'ارسال کد ثبت‌نام ناموفق بود'),

    async verifyOtp(code: string): Promise<void> {
      const { pendingChallenge } = get();
      if (!pendingChallenge) return refuseStep('Request an OTP before entering a code');
      set({ ...noError, status: 'loading' });
      try {
        // Thrown like the server's own answer, so the catch below handles both alike.
        if (wrongCodes.has(code)) throw new ApiError(wrongCodeMessage, 400);
        const { requestId } = pendingChallenge;
        // The code is part of the name, so a different code for the same request does not pick up
        // a kept answer.
        const step = `${requestId}:${code}`;
        // The `await` keeps a failure of `enter` inside this `try`; a bare `return` would pass by
        // `failWith` and leave the status at "loading".
        if (unstored?.step === step) return await enter(step, unstored.answer);
        const publicKeyJwk = await exportDevicePublicKeyJwk();
        const answer = await postAuthVerifyOtp({ requestId, code, publicKeyJwk });
        if (!answer.needsProfile) return await enter(step, answer);
        const { requestId: registrationId, onboardingToken } = answer;
        // The number is new: the challenge is used up, and the registration takes its place in the
        // state.
        set({ ...signedOutState, pendingRegistration: { requestId: registrationId, onboardingToken } });
      } catch (error) {
        if (isWrongCode(error)) wrongCodes.add(code);
        // Puts the challenge back, so that the code can be entered again without a new request.
        failWith(error, 'تایید کد ناموفق بود', { pendingChallenge, pendingRegistration: null });
      }
    },

    async completeRegistration(profile: { fullName: string }): Promise<void> {
      const { pendingRegistration } = get();
      if (!pendingRegistration) return refuseStep('Registration session is missing');
      set({ ...noError, status: 'loading' });
      try {
        const { requestId, onboardingToken } = pendingRegistration;
        if (unstored?.step === onboardingToken) return await enter(onboardingToken, unstored.answer);
        const publicKeyJwk = await exportDevicePublicKeyJwk();
        await enter(
          onboardingToken,
          await postAuthCompleteRegistration({
            ...profile,
            requestId,
            onboardingToken,
            publicKeyJwk,
            appSource: getAppSource(),
          }),
        );
      } catch (error) {
        // An expired registration never succeeds: the player needs another code.
        const isOver =
          error instanceof ApiError && error.message.startsWith('Registration session is invalid');
        if (isOver) forgetChallenge();
        // Any other failure, such as a refused name, keeps the registration, and the form can be
        // sent again.
        failWith(error, 'تکمیل ثبت‌نام ناموفق بود', isOver ? signedOutState : { pendingRegistration });
      }
    },

    clearPendingChallenge() {
      forgetChallenge();
      set({ pendingChallenge: null, pendingRegistration: null });
    },
  };
}
