import { readPlaySettings } from '#server/rooms/playSettings.ts';
import { startTestServer, type TestServer } from '#server/testPlayer.ts';

/** A server whose bots join no rooms, so that free seats stay free however slow the machine is. */
export async function startServerWithoutBots(
  ...options: Parameters<typeof startTestServer>
): Promise<TestServer> {
  const server = await startTestServer(...options);
  const { store } = server.context;
  const settings = readPlaySettings(store);
  store.playSettings.put({ ...settings, bots: { ...settings.bots, autoJoinEnabled: false } });
  return server;
}
