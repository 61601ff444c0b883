import { botDefaults } from '#rules/administrativeDefaults.ts';
import { createSessions } from '../auth/sessions.ts';
import { createUser } from '../players/account.ts';
import { databasePath, openStore } from '../store.ts';
import type { Device } from '../testPlayer.ts';

/** Creates signed-in accounts with a subscription directly in the store, and switches off the bots that would join them. */
export function enrol(dataFolder: string, device: Device, count: number) {
  const store = openStore(databasePath(dataFolder));
  const sessions = createSessions(store, dataFolder, Date.now, () => {});
  const bots = { ...botDefaults, autoJoinEnabled: false };
  const subscriptionUntil = new Date(Date.now() + 86_400_000).toISOString();
  const players = store.change(() => {
    store.playSettings.put({ id: 'play', freeDailyGameLimit: 1000, bots });
    return Array.from({ length: count }, (_, index) => {
      const user = createUser(store, Date.now(), { fullName: `بازیکن ${index}` });
      const { id } = store.users.put({ ...user, subscriptionUntil });
      return { id, token: sessions.openOnly(id, device.publicKeyJwk) };
    });
  });
  store.close();
  return players;
}
