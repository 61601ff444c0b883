import type { Store } from '../store.ts';

/** A page that reloads is not gone. */
const goodbyeDelayMs = 10_000;

interface Visit {
  connections: number;
  /** Runs while the user has no connection and may still come back. */
  goodbye?: NodeJS.Timeout;
}

/** Who is connected. `tell` brings news of a user to everybody who may know. */
export function createPresence(
  store: Store,
  now: () => number,
  tell: (userId: string, news: object) => void,
) {
  const visits = new Map<string, Visit>();

  function markSeen(userId: string, time: number): string {
    const lastSeenAt = new Date(time).toISOString();
    const user = store.users.get(userId);
    if (user) store.users.put({ ...user, lastSeenAt });
    return lastSeenAt;
  }

  return {
    isOnline: (userId: string) => visits.has(userId),
    count: () => visits.size,
    /** Right now, without the patience for those who reload. */
    isConnected: (userId: string) => (visits.get(userId)?.connections ?? 0) > 0,
    connect(userId: string) {
      const visit = visits.get(userId);
      if (visit) {
        clearTimeout(visit.goodbye);
        visit.connections += 1;
        return;
      }
      visits.set(userId, { connections: 1 });
      tell(userId, { userId, isOnline: true, lastSeenAt: markSeen(userId, now()) });
    },
    disconnect(userId: string) {
      const visit = visits.get(userId);
      if (!visit) return;
      visit.connections -= 1;
      if (visit.connections > 0) return;
      const leftAt = now();
      visit.goodbye = setTimeout(() => {
        visits.delete(userId);
        tell(userId, { userId, isOnline: false, lastSeenAt: markSeen(userId, leftAt) });
      }, goodbyeDelayMs);
    },
    /** The server stops: nobody says goodbye any more. */
    close() {
      for (const [userId, { goodbye }] of visits) {
        clearTimeout(goodbye);
        markSeen(userId, now());
      }
      visits.clear();
    },
  };
}

export type Presence = ReturnType<typeof createPresence>;
