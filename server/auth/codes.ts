import { createHash, randomInt, randomUUID, timingSafeEqual } from 'node:crypto';
import type { DevicePublicKeyJwk, OtpChallenge, PendingRegistration } from '#rules/records/account.ts';
import { createAllowance } from '../allowance.ts';
import type { ServerContext } from '../context.ts';
import { defaultCodesPerHour, type ServerOptions } from '../options.ts';
import type { Outside } from '../outside/outside.ts';
import { maskPhone, readPhone } from '../players/phone.ts';
import { Refusal } from '../refusal.ts';
import type { Challenge } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { createNumberLimits, resendAfterMs } from './numberLimits.ts';
import { hashToken, newToken } from './sessions.ts';

const codeLifeMs = 5 * 60_000;
const onboardingLifeMs = 15 * 60_000;
const wrongCodesAllowed = 5;
const hourMs = 3_600_000;

const hashCode = (requestId: string, code: string) =>
  createHash('sha256').update(`${requestId}:${code}`).digest('hex');
const isSame = (one: string, other: string) =>
  one.length === other.length && timingSafeEqual(Buffer.from(one), Buffer.from(other));
const iso = (time: number) => new Date(time).toISOString();

const answerTo = ({ createdAt, expiresAt, id, phone }: Readonly<Challenge>): OtpChallenge => ({
  requestId: id,
  expiresAt,
  resendAvailableAt: iso(Date.parse(createdAt) + resendAfterMs),
  maskedPhone: maskPhone(phone),
});

/** Codes that were sent in the last hour: challenges are kept that long, in the order of their times. */
export const countRecentCodes = ({ challenges }: Pick<Store, 'challenges'>, now: number) =>
  [...challenges.all()].filter(({ createdAt }) => Date.parse(createdAt) > now - hourMs).length;

interface Surroundings extends Pick<ServerContext, 'now' | 'store'> {
  options: Pick<ServerOptions, 'codesPerHour'>;
  outside: Pick<Outside, 'sendCode'>;
}

/**
 * One-time codes for sign-in: creates, sends and verifies them. A bad line can swallow any answer, so the phone may repeat
 * each step and gets an answer again.
 */
export function createCodes({ now, options, outside, store }: Surroundings) {
  const { codesPerHour = defaultCodesPerHour } = options;
  const addresses = createAllowance({ burst: codesPerHour, perSecond: codesPerHour / 3600 }, now);
  let warnedAt = Number.NEGATIVE_INFINITY;

  const limits = createNumberLimits({ now, store });
  /** Text messages that are on their way, by the id of their challenge. */
  const sending = new Map<string, Promise<void>>();

  const isOver = ({ expiresAt }: Challenge) => Date.parse(expiresAt) <= now();

  /**
   * The same device, as long as what its first try has opened still stands: its session, or the registration. A try that a
   * bad line has held up must not end what a later one has opened.
   */
  function mayRepeat(challenge: Challenge, { x, y }: DevicePublicKeyJwk, sentAt: number): boolean {
    const { phone, publicKey, sessionId } = challenge;
    if (publicKey?.x !== x || publicKey.y !== y || sentAt < (challenge.sentAt ?? 0)) return false;
    return sessionId === null
      ? store.users.first('phone', phone) === undefined
      : store.sessions.get(sessionId)?.ended === null;
  }

  function forgetOld() {
    store.change(() => {
      for (const { createdAt, id } of store.challenges.all()) {
        if (Date.parse(createdAt) >= now() - hourMs) return;
        store.challenges.delete(id);
      }
    });
  }

  /** A text message costs money. Without an address the request came from this machine. */
  function countCode(address: string | null) {
    if (address !== null && !addresses.spend(address)) {
      const retryAfter = addresses.secondsUntil(address);
      throw new Refusal('از این شبکه کدهای زیادی درخواست شده است. کمی بعد دوباره تلاش کنید.', 429, {
        retryAfter,
      });
    }
    const sent = store.challenges.size;
    if (sent < codesPerHour || now() - warnedAt < hourMs) return;
    warnedAt = now();
    console.error(
      `[sign-in] ${sent} codes were requested in the last hour; somebody may be running up costs.`,
    );
  }

  async function send({ id, phone }: Challenge, code: string) {
    try {
      await outside.sendCode(phone, code);
    } catch (error) {
      console.error('[sign-in] the code could not be sent:', error instanceof Error ? error.message : error);
      store.challenges.delete(id);
      throw new Refusal('Failed to send OTP. Please try again.');
    }
  }

  return {
    /** `attemptId` is a secret of the phone: whoever knows it, and the number, learns the id of the request. */
    async request(
      typedPhone: string,
      address: string | null,
      attemptId: string | null = null,
    ): Promise<OtpChallenge> {
      const phone = readPhone(typedPhone);
      const answered = store.challenges
        .find('phone', phone)
        .findLast((challenge) => attemptId && challenge.attemptId === attemptId && !isOver(challenge));
      if (answered) {
        await sending.get(answered.id);
        return answerTo(answered);
      }
      forgetOld();
      limits.refuseCode(phone, address);
      countCode(address);
      const id = randomUUID();
      const code = String(randomInt(1_000_000)).padStart(6, '0');
      const createdAt = now();
      const challenge = store.challenges.put({
        id,
        phone,
        codeHash: hashCode(id, code),
        createdAt: iso(createdAt),
        expiresAt: iso(createdAt + codeLifeMs),
        wrongCodes: 0,
        onboardingHash: null,
        isUsed: false,
        attemptId,
        publicKey: null,
        sentAt: null,
        sessionId: null,
      });
      limits.remember(challenge, address);
      const sent = send(challenge, code);
      sending.set(id, sent);
      try {
        await sent;
      } finally {
        sending.delete(id);
      }
      return answerTo(challenge);
    },

    /** Uses the code up for all devices but this one, and returns the phone number that it proves. */
    verify(
      requestId: string,
      code: string,
      publicKey: DevicePublicKeyJwk,
      sentAt = now(),
    ): Readonly<Challenge> {
      const challenge = store.challenges.get(requestId);
      if (!challenge) throw new Refusal('OTP request is invalid or has expired');
      if (challenge.isUsed && !mayRepeat(challenge, publicKey, sentAt)) {
        throw new Refusal('OTP code has already been used');
      }
      if (isOver(challenge)) {
        throw new Refusal('OTP code has expired. Please request a new one.');
      }
      if (challenge.wrongCodes >= wrongCodesAllowed) {
        throw new Refusal('Too many incorrect codes. Please request a new OTP.');
      }
      limits.refuseGuess(challenge);
      if (!isSame(hashCode(requestId, code), challenge.codeHash)) {
        store.challenges.put({ ...challenge, wrongCodes: challenge.wrongCodes + 1 });
        throw new Refusal('Invalid OTP code');
      }
      return store.challenges.put({ ...challenge, isUsed: true, publicKey, sentAt });
    },

    /** For a verified phone number without an account. */
    startRegistration(challenge: Readonly<Challenge>): PendingRegistration {
      const onboardingToken = newToken();
      store.challenges.put({
        ...challenge,
        onboardingHash: hashToken(onboardingToken),
        expiresAt: iso(now() + onboardingLifeMs),
      });
      return { requestId: challenge.id, onboardingToken };
    },

    /** Returns the verified phone number. After the registration only the device that made it gets an answer again. */
    finishRegistration(
      requestId: string,
      onboardingToken: string,
      publicKey: DevicePublicKeyJwk,
      sentAt = now(),
    ): Readonly<Challenge> {
      const challenge = store.challenges.get(requestId);
      const isOpen =
        challenge?.onboardingHash &&
        isSame(hashToken(onboardingToken), challenge.onboardingHash) &&
        !isOver(challenge) &&
        (challenge.sessionId === null || mayRepeat(challenge, publicKey, sentAt));
      if (!isOpen) throw new Refusal('Registration session is invalid or has expired');
      return { ...challenge, publicKey, sentAt };
    },
  };
}
