/*
 * Gives staff the bots' accounts and the settings they share. A bot's id from the path goes
 * through `botOrRefuse` before anything is edited or deleted. The shared settings are one part of
 * the play settings, so a change is merged into the whole record and put back.
 */
import { z } from 'zod';
import { Refusal } from '../refusal.ts';
import { readPlaySettings } from '../rooms/playSettings.ts';
import { botRecord, isBot } from '../staff/botRecords.ts';
import { botOrRefuse, botPatch, createBot, deleteBot, editBot } from '../staff/bots.ts';
import type { RouteFamily } from './api.ts';

const seconds = z.int().min(0).max(600);
const points = z.int().min(0).max(10_000);
const botSettings = z.object({
  autoJoinEnabled: z.boolean(),
  joinAfterEmptySeconds: seconds.min(1),
  postGameStayMinSeconds: seconds,
  postGameStayMaxSeconds: seconds,
  fakeRoomWinXp: points,
  fakeRoomLossXp: points,
});

export const adminBots: RouteFamily = (api, context) => {
  const { store } = context;

  // `isBot` also narrows the type that `botRecord` gets; a user who fails it is left out.
  api.staff('GET', '/admin/bots', () =>
    store.users.find('role', 'bot').flatMap((user) => (isBot(user) ? [botRecord(context, user)] : [])),
  );
  api.staff('POST', '/admin/bots', () => createBot(context));
  api.staff('PATCH', '/admin/bots/:botId', ({ body, param, user }) =>
    editBot(context, user, botOrRefuse(store, param('botId')), body(botPatch)),
  );
  api.staff('DELETE', '/admin/bots/:botId', async ({ param }) => {
    await deleteBot(context, botOrRefuse(store, param('botId')));
    return {};
  });

  api.staff('GET', '/admin/bot-settings', () => readPlaySettings(store).bots);
  api.staff('PATCH', '/admin/bot-settings', ({ body }) => {
    const settings = readPlaySettings(store);
    const bots = { ...settings.bots, ...body(botSettings.partial()) };
    // Compares the merged values, as a patch may hold one of the two: with 60 and 120 stored, a
    // maximum of 30 alone is refused.
    if (bots.postGameStayMaxSeconds < bots.postGameStayMinSeconds) {
      throw new Refusal('حداکثر ماندن باید بزرگ‌تر یا مساوی حداقل باشد');
    }
    return store.playSettings.put({ ...settings, bots }).bots;
  });
};
