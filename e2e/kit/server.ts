import { afterAll, beforeAll } from 'vitest';
import { readPlaySettings } from '#server/rooms/playSettings.ts';
import { botReadyMs, botThinkingMs } from '#server/rooms/timing.ts';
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

/** Bots of the file's servers take their seats and turns almost at once. */
export function hurryBots() {
  const usual = [{ ...botReadyMs }, { ...botThinkingMs }];
  beforeAll(() => {
    Object.assign(botReadyMs, { least: 0, most: 1 });
    Object.assign(botThinkingMs, { least: 200, most: 300 });
  });
  afterAll(() => {
    Object.assign(botReadyMs, usual[0]);
    Object.assign(botThinkingMs, usual[1]);
  });
}
