import type { Store } from '../store.ts';

/** A page that reloads is not gone. */
const goodbyeDelayMs = 10_000;

/** Who is connected. `tell` reaches everybody who may know about a user. */
export function createPresence(
  store: Store,
  now: () => number,
  tell: (userId: string, news: object) => void,
) {
  const connections = new Map<string, number>();
  const leaving = new Map<string, NodeJS.Timeout>();

  function announce(userId: string, isOnline: boolean) {
    const user = store.users.get(userId);
    if (!user) return;
    const lastSeenAt = new Date(now()).toISOString();
    store.users.put({ ...user, lastSeenAt });
    tell(userId, { userId, isOnline, lastSeenAt });
  }

  return {
    isOnline: (userId: string) => connections.has(userId),
    count: () => connections.size,
    connect(userId: string) {
      clearTimeout(leaving.get(userId));
      leaving.delete(userId);
      const open = connections.get(userId);
      connections.set(userId, (open ?? 0) + 1);
      if (open === undefined) announce(userId, true);
    },
    disconnect(userId: string) {
      const open = (connections.get(userId) ?? 1) - 1;
      connections.set(userId, open);
      if (open > 0) return;
      const leave = setTimeout(() => {
        leaving.delete(userId);
        connections.delete(userId);
        announce(userId, false);
      }, goodbyeDelayMs);
      leaving.set(userId, leave);
    },
    /** The server stops: what was announced as online is seen for the last time now. */
    close() {
      for (const timer of leaving.values()) clearTimeout(timer);
      leaving.clear();
    },
  };
}

export type Presence = ReturnType<typeof createPresence>;
