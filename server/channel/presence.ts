import type { PresenceMessage } from '#runtime/rules/channel/social.ts';
import type { Alarms } from '../alarms.ts';
import type { Store } from '../store.ts';

/** A page that reloads is not gone. */
const goodbyeDelayMs = 10_000;

/** Who is connected. `tell` brings news of a user to everybody who may know. */
export function createPresence(
  store: Store,
  alarms: Alarms,
  now: () => number,
  tell: (userId: string, news: PresenceMessage) => void,
) {
  /** How many connections each user has; none while he may still come back. */
  const visits = new Map<string, number>();
  const goodbyeAlarm = (userId: string) => `goodbye:${userId}`;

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
    isConnected: (userId: string) => (visits.get(userId) ?? 0) > 0,
    connect(userId: string) {
      const connections = visits.get(userId);
      visits.set(userId, (connections ?? 0) + 1);
      alarms.clear(goodbyeAlarm(userId));
      if (connections !== undefined) return;
      const cameAt = now();
      alarms.ringNow(goodbyeAlarm(userId), () =>
        tell(userId, { userId, isOnline: true, lastSeenAt: markSeen(userId, cameAt) }),
      );
    },
    disconnect(userId: string) {
      const connections = (visits.get(userId) ?? 0) - 1;
      if (connections < 0) return;
      visits.set(userId, connections);
      if (connections > 0) return;
      const leftAt = now();
      alarms.set(goodbyeAlarm(userId), leftAt + goodbyeDelayMs, () => {
        visits.delete(userId);
        tell(userId, { userId, isOnline: false, lastSeenAt: markSeen(userId, leftAt) });
      });
    },
    /** The server stops: nobody says goodbye any more. */
    close() {
      store.change(() => {
        for (const userId of visits.keys()) markSeen(userId, now());
      });
      visits.clear();
    },
  };
}

export type Presence = ReturnType<typeof createPresence>;
