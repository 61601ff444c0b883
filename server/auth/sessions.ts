import { createHash, randomBytes } from 'node:crypto';
import type { DevicePublicKeyJwk } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Refusal } from '../refusal.ts';
import type { Session, User } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { createProofCheck } from './proof.ts';

export const hashToken = (token: string) => createHash('sha256').update(token).digest('hex');
export const newToken = () => randomBytes(32).toString('base64url');

export interface Identity {
  user: Readonly<User>;
  session: Readonly<Session>;
}

const endedSessionLifeMs = 30 * 86_400_000;

interface SessionSeed {
  userId: UserId;
  kind: Session['kind'];
  publicKey: DevicePublicKeyJwk;
  parentId?: string;
}

/** `closeConnections` closes the sockets of a session that has just ended. */
export function createSessions(
  store: Store,
  dataFolder: string,
  now: () => number,
  closeConnections: (sessionId: string) => void,
) {
  const checkProof = createProofCheck(now, dataFolder);

  function open(seed: SessionSeed): string {
    const token = newToken();
    store.sessions.put({
      id: hashToken(token),
      parentId: null,
      ended: null,
      createdAt: new Date(now()).toISOString(),
      ...seed,
    });
    return token;
  }

  /** The session with all that were opened from it: companion devices, bots that its owner acts as, and theirs. */
  const familyOf = (session: Session): Session[] => [
    session,
    ...store.sessions.find('parent', session.id).flatMap(familyOf),
  ];

  function end(session: Session, reason: 'moved' | 'revoked') {
    const ending = familyOf(session).filter(({ ended }) => !ended);
    store.change(() => {
      const endedAt = new Date(now()).toISOString();
      for (const one of ending) store.sessions.put({ ...one, ended: reason, endedAt });
    });
    for (const one of ending) closeConnections(one.id);
  }

  return {
    open,
    end,
    /** Ended sessions are kept for a month, so that an old device can learn that its session moved. */
    deleteLongEnded() {
      store.change(() => {
        for (const { createdAt, ended, endedAt = createdAt, id } of store.sessions.all()) {
          if (ended && Date.parse(endedAt) < now() - endedSessionLifeMs) store.sessions.delete(id);
        }
      });
    },
    /** Ends the user's other sessions with the reason "moved" and opens a new one. */
    openOnly(userId: UserId, publicKey: DevicePublicKeyJwk): string {
      const earlier = store.sessions
        .find('user', userId)
        .filter(({ kind, ended }) => kind === 'player' && !ended);
      const token = store.change(() => open({ userId, kind: 'player', publicKey }));
      for (const session of earlier) end(session, 'moved');
      return token;
    },
    /** A session has at most one companion: the message service of one phone. */
    endCompanions(session: Session) {
      for (const child of store.sessions.find('parent', session.id)) {
        if (child.kind !== 'companion') continue;
        if (!child.ended) end(child, 'revoked');
        // Each start of the app opens a new one.
        store.sessions.delete(child.id);
      }
    },
    /** After a change of role: closes the user's sockets; they reconnect and join the rooms of the new role. */
    reconnect(userId: UserId) {
      for (const { ended, id } of store.sessions.find('user', userId)) if (!ended) closeConnections(id);
    },
    /** For staff who lose their role: they no longer act as bots. */
    endBots(staffId: UserId) {
      for (const { id } of store.sessions.find('user', staffId)) {
        for (const child of store.sessions.find('parent', id)) {
          if (child.kind === 'bot' && !child.ended) end(child, 'revoked');
        }
      }
    },
    /** For an account that is deleted or loses its rights. */
    endAll(userId: UserId) {
      for (const session of store.sessions.find('user', userId)) if (!session.ended) end(session, 'revoked');
    },
    /** UUID of the user whose open session this token belongs to. Says nothing about who sends it. */
    ownerOf(token = ''): UserId | undefined {
      const session = store.sessions.get(hashToken(token));
      return session?.ended ? undefined : session?.userId;
    },
    /**
     * The session of this token, after checking a fresh proof signed by its device. `admit` may refuse the user before
     * that, as checking a signature is expensive.
     */
    async prove(
      token: string | undefined,
      proof: string | undefined,
      admit: (userId: UserId) => void = () => {},
    ): Promise<Readonly<Session>> {
      if (!token) throw new Refusal('Missing bearer token', 401);
      const session = store.sessions.get(hashToken(token));
      if (session?.ended === 'moved') throw new Refusal('Unauthorized', 401, { code: 'ACTIVE_ELSEWHERE' });
      if (session && !store.users.get(session.userId)) {
        throw new Refusal('حساب شما حذف شده است.', 401, { code: 'ACCOUNT_DELETED' });
      }
      if (!session || session.ended) throw new Refusal('Invalid or expired auth token', 401);
      admit(session.userId);
      if (!proof) throw new Refusal('Device proof is missing', 401);
      await checkProof(proof, session);
      return session;
    },
    /**
     * The current session and account. Change the account before the next `await`: two calls that start from the same
     * record would overwrite each other's change.
     */
    identityOf({ id, userId }: Session): Identity {
      const session = store.sessions.get(id);
      const user = store.users.get(userId);
      if (!session || session.ended || !user) throw new Refusal('Invalid or expired auth token', 401);
      return { user, session };
    },
  };
}

export type Sessions = ReturnType<typeof createSessions>;
