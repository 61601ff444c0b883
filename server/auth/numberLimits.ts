import type { ServerContext } from '../context.ts';
import { Refusal } from '../refusal.ts';
import type { Challenge } from '../store/accounts.ts';

const hourMs = 3_600_000;
export const resendAfterMs = 60_000;
/** In an hour, for one phone number: codes that were sent in vain, and wrong codes. */
const most = { fromOneNetwork: 10, inTotal: 100 };

type Count = (challenge: Challenge) => number;
const countCodes: Count = () => 1;
const countGuesses: Count = ({ wrongCodes }) => wrongCodes;

/**
 * Limits how many codes are sent to a phone number, and how often they are guessed. Anybody can ask for a code for any
 * number, so each network has limits of its own; else a stranger could keep the number's owner from signing in.
 */
export function createNumberLimits({ now, store }: Pick<ServerContext, 'now' | 'store'>) {
  /** The network that asked for each code, by the id of its challenge. A restart forgets them. */
  const networks = new Map<string, string | null>();

  const ageOf = ({ createdAt }: Challenge) => now() - Date.parse(createdAt);

  /** Of the last hour, the oldest first. Who has entered a code rightly owns the number. */
  const findVain = (phone: string) =>
    store.challenges
      .find('phone', phone)
      // A negative age comes from a clock that has been set back.
      .filter((challenge) => !challenge.isUsed && ageOf(challenge) >= 0 && ageOf(challenge) < hourMs);

  /** Seconds until one more is allowed; 0 when it is now. */
  function secondsAbove(limit: number, challenges: Challenge[], count: Count) {
    const counted = challenges.filter((challenge) => count(challenge) > 0);
    const [oldest] = counted;
    const total = counted.reduce((sum, challenge) => sum + count(challenge), 0);
    return oldest && total >= limit ? Math.ceil((hourMs - ageOf(oldest)) / 1000) : 0;
  }

  function findWait(phone: string, network: string | null | undefined, count: Count): number {
    const all = findVain(phone);
    const own = all.filter(({ id }) => networks.get(id) === network);
    return Math.max(secondsAbove(most.fromOneNetwork, own, count), secondsAbove(most.inTotal, all, count));
  }

  return {
    refuseCode(phone: string, network: string | null) {
      const last = findVain(phone).findLast(({ id }) => networks.get(id) === network);
      const pause = last ? Math.ceil((resendAfterMs - ageOf(last)) / 1000) : 0;
      const retryAfter = Math.max(pause, findWait(phone, network, countCodes));
      if (retryAfter > 0) throw new Refusal(`Try again in ${retryAfter} seconds`, 429, { retryAfter });
    },

    refuseGuess({ id, phone }: Challenge) {
      const retryAfter = findWait(phone, networks.get(id), countGuesses);
      if (retryAfter > 0) throw new Refusal('Too many OTP verification attempts', 429, { retryAfter });
    },

    /** Call it for each new challenge. */
    remember({ id }: Challenge, network: string | null) {
      for (const known of networks.keys()) {
        if (store.challenges.get(known)) break;
        networks.delete(known);
      }
      networks.set(id, network);
    },
  };
}
