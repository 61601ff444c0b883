import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { UserId } from '#rules/records/ids.ts';
import { createSessions } from '../auth/sessions.ts';
import { createUser } from '../players/account.ts';
import type { User } from '../store/accounts.ts';
import { pairKey } from '../store/social.ts';
import { databasePath, openStore } from '../store.ts';
import type { Device } from '../testPlayer.ts';

/** Creates signed-in accounts with a subscription directly in the store, and switches off the bots that would join them. */
export function enrol(dataFolder: string, device: Device, count: number, traits: Partial<User> = {}) {
  const store = openStore(databasePath(dataFolder));
  const sessions = createSessions(store, dataFolder, Date.now, () => {});
  const bots = { ...botDefaults, autoJoinEnabled: false };
  const subscriptionUntil = new Date(Date.now() + 86_400_000).toISOString();
  const players = store.change(() => {
    store.playSettings.put({ id: 'play', freeDailyGameLimit: 1000, bots });
    return Array.from({ length: count }, (_, index) => {
      const fullName = `بازیکن ${index}`;
      const { id } = createUser(store, Date.now(), { fullName, subscriptionUntil, ...traits });
      return { id, token: sessions.openOnly(id, device.publicKeyJwk) };
    });
  });
  store.close();
  return players;
}

/** Adds players who never come, for what takes longer the more there are. The first of them are this one's friends. */
export function addAbsentPlayers(
  dataFolder: string,
  count: number,
  popular: { id: UserId },
  friends: number,
) {
  const store = openStore(databasePath(dataFolder));
  const createdAt = new Date().toISOString();
  store.change(() => {
    for (let index = 0; index < count; index += 1) {
      const user = createUser(store, Date.now(), { fullName: `غایب ${index}`, xp: (index * 37) % 9000 });
      const userIds: [UserId, UserId] = [user.id, popular.id];
      if (index < friends) store.friendships.put({ id: pairKey(...userIds), userIds, createdAt });
    }
  });
  store.close();
}
