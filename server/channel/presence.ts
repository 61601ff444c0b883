import type { PresenceMessage } from '#rules/channel/social.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { Alarms } from '../alarms.ts';
import { beginVisit, endLostVisits, endVisit, recordOnline } from '../staff/presenceHistory.ts';
import type { Store } from '../store.ts';

/** A reload of the page within this time does not count as going offline. */
const offlineDelayMs = 10_000;
/** After a crash, the history of visits is wrong by at most this time. */
const recordEveryMs = 15_000;

/** Who is online, now and in the recorded history. `tell` sends a change to everybody who may see it. */
export function createPresence(
  store: Store,
  alarms: Alarms,
  now: () => number,
  tell: (userId: UserId, news: PresenceMessage) => void,
) {
  /** Number of sockets by user; 0 until the delay after the last disconnect has passed. */
  const visits = new Map<UserId, number>();
  const offlineAlarm = (userId: UserId) => `goodbye:${userId}`;

  function markSeen(userId: UserId, time: number): string {
    const lastSeenAt = new Date(time).toISOString();
    const user = store.users.get(userId);
    if (user) store.users.put({ ...user, lastSeenAt });
    return lastSeenAt;
  }

  function recordArrival(userId: UserId, time: number): string {
    return store.change(() => {
      beginVisit(store, userId, time);
      recordOnline(store, visits.size, time);
      return markSeen(userId, time);
    });
  }

  function recordDeparture(userId: UserId, time: number): string {
    return store.change(() => {
      endVisit(store, userId, time);
      return markSeen(userId, time);
    });
  }

  endLostVisits(store);
  alarms.repeat('online', recordEveryMs, () => recordOnline(store, visits.size, now()));

  return {
    isOnline: (userId: UserId) => visits.has(userId),
    count: () => visits.size,
    /** Whether the user has a socket now, without the delay after a disconnect. */
    isConnected: (userId: UserId) => (visits.get(userId) ?? 0) > 0,
    connect(userId: UserId) {
      const connections = visits.get(userId);
      visits.set(userId, (connections ?? 0) + 1);
      alarms.clear(offlineAlarm(userId));
      if (connections !== undefined) return;
      const cameAt = now();
      alarms.runNow(offlineAlarm(userId), () =>
        tell(userId, { userId, isOnline: true, lastSeenAt: recordArrival(userId, cameAt) }),
      );
    },
    disconnect(userId: UserId) {
      const connections = (visits.get(userId) ?? 0) - 1;
      if (connections < 0) return;
      visits.set(userId, connections);
      if (connections > 0) return;
      const leftAt = now();
      alarms.set(offlineAlarm(userId), leftAt + offlineDelayMs, () => {
        visits.delete(userId);
        tell(userId, { userId, isOnline: false, lastSeenAt: recordDeparture(userId, leftAt) });
      });
    },
    /** On server shutdown: stores when the users were last seen, and tells nobody. */
    close() {
      store.change(() => {
        for (const userId of visits.keys()) recordDeparture(userId, now());
      });
      visits.clear();
    },
  };
}

export type Presence = ReturnType<typeof createPresence>;
