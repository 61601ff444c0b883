import { botDefaults } from '#rules/administrativeDefaults.ts';
import { createSessions } from '../auth/sessions.ts';
import { createUser } from '../players/account.ts';
import { databasePath, openStore } from '../store.ts';
import type { Device } from '../testPlayer.ts';

/** Creates signed-in accounts directly in the store, and switches off the bots that would join them. */
export function enrol(dataFolder: string, device: Device, count: number) {
  const store = openStore(databasePath(dataFolder));
  const sessions = createSessions(store, dataFolder, Date.now, () => {});
  const bots = { ...botDefaults, autoJoinEnabled: false };
  const players = store.change(() => {
    store.playSettings.put({ id: 'play', freeDailyGameLimit: 1000, bots });
    return Array.from({ length: count }, (_, index) => {
      const { id } = createUser(store, Date.now(), { fullName: `بازیکن ${index}` });
      return { id, token: sessions.openOnly(id, device.publicKeyJwk) };
    });
  });
  store.close();
  return players;
}
