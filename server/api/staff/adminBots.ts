/*
 * Registers the staff routes for bots, their shared settings, their behaviour graph and the
 * gateway for their chat replies. The list of bots is polled, so its rows go through a polled list
 * keyed by store revisions. Settings are merged into the stored ones and checked as a whole before
 * they are saved. Routes under `api.staff` also serve observers, while those of the gateway are
 * for administrators.
 */
import { z } from 'zod';
import { getGameDefinition } from '#rules/catalogue.ts';
import { aiSettingsPatch, changeAiSettings, readAiSettings, showAiSettings } from '../../bots/aiSettings.ts';
import { readFlow, saveFlow } from '../../bots/flow/document.ts';
import { gameStatus } from '../../games/status.ts';
import { Refusal } from '../../refusal.ts';
import { readPlaySettings } from '../../rooms/playSettings.ts';
import { writeBotRows } from '../../staff/botRecords.ts';
import { botOrRefuse, botPatch, createBot, deleteBot, editBot } from '../../staff/bots.ts';
import { createPolledList } from '../../staff/polledList.ts';
import type { RouteFamily } from '../api.ts';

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
const largestFlowBytes = 2 * 1024 * 1024;

export const adminBots: RouteFamily = (api, context) => {
  const { outside, store } = context;
  // The sum tells whether the rows may have changed, so it must include the revision of each part
  // of the store that `writeBotRows` reads; a change elsewhere would not move it.
  const bots = createPolledList(
    () => store.users.revision + store.rooms.revision + store.games.revision + store.friendRequests.revision,
    () => writeBotRows(context),
  );

  api.staff('GET', '/admin/bots', (call) => bots.answer(call));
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
    // Fields left out of the body keep their stored value. The range is checked after the merge:
    // with a stored minimum of 30, a body with just a maximum of 20 is refused, while 30 passes.
    const bots = { ...settings.bots, ...body(botSettings.partial()) };
    if (bots.postGameStayMaxSeconds < bots.postGameStayMinSeconds) {
      throw new Refusal('حداکثر ماندن باید بزرگ‌تر یا مساوی حداقل باشد');
    }
    return store.playSettings.put({ ...settings, bots }).bots;
  });

  /** The graph by which bots behave in rooms. */
  api.staff('GET', '/admin/bot-flow', () => readFlow(store));
  // The graph is handed over as it came, without a schema here, and its body may take up to 2 MiB.
  api.staff('PUT', '/admin/bot-flow', ({ request, user }) => saveFlow(context, user.id, request.body), {
    mostBytes: largestFlowBytes,
  });
  // Tools, inactive games and games without a definition in the catalogue are left out.
  api.staff('GET', '/admin/bot-flow/games', () =>
    [...store.games.all()]
      .filter((game) => gameStatus(game) === 'active' && getGameDefinition(game.slug)?.type === 'game')
      .map(({ name, slug }) => ({ slug, name })),
  );

  /** The gateway that writes the bots' chat replies. Its key is only ever answered as a mask. */
  api.admin('GET', '/admin/ai-settings', () => showAiSettings(store));
  api.admin('PATCH', '/admin/ai-settings', ({ body }) => changeAiSettings(store, body(aiSettingsPatch)));
  api.admin('GET', '/admin/ai-settings/credit', async () => {
    const settings = readAiSettings(store);
    // Without a key the gateway is not asked at all.
    return settings.apiKey ? outside.ai.readCredit(settings) : { configured: false };
  });
  api.admin('POST', '/admin/ai-settings/test', async () => {
    const settings = readAiSettings(store);
    if (!settings.apiKey) throw new Refusal('کلید API تنظیم نشده است.');
    // Sends one short message with the stored settings, so changes must be saved before they can
    // be tested. The text of the reply is not passed on.
    const { model, requestId } = await outside.ai.reply(settings, [{ role: 'user', content: 'سلام' }]);
    return { model, requestId };
  });
};
