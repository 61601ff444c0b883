/*
 * Registers the routes by which staff edit games, shop items, castle levels, the daily game limit
 * and the windows in which bots keep rooms open. Most handlers check the body with a schema and
 * leave the work to a staff module. The windows are handled here: creating and editing share one
 * `save`, and deleting a window also ends its rooms.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { freeDailyGameLimitMax } from '#rules/administrativeDefaults.ts';
import { isTool } from '#rules/catalogue.ts';
import type { FakeRoomSchedule } from '#rules/records/staffContent.ts';
import { parseClockTime } from '#rules/scheduleTimes.ts';
import { endRoomsOf } from '../../bots/fakeRooms.ts';
import { Refusal } from '../../refusal.ts';
import { readPlaySettings } from '../../rooms/playSettings.ts';
import {
  addCastleUpgrade,
  castleUpgradeBody,
  editCastleUpgrade,
  listCastleUpgrades,
  newCastleUpgradeBody,
} from '../../staff/castleLevels.ts';
import { editGame, gamePatch, listAdminGames } from '../../staff/games.ts';
import { editShopItem, listAdminShopItems, shopItemPatch } from '../../staff/shopItems.ts';
import type { FakeRoomWindow } from '../../store/rooms.ts';
import type { RouteFamily } from '../api.ts';

const gameLimits = z.object({ freeDailyGameLimit: z.int().min(0).max(freeDailyGameLimitMax) });

const mostRooms = 1000;
/**
 * One week, which is 10,080 minutes.
 */
const longestLifetimeMinutes = 7 * 24 * 60;

/**
 * The text itself is kept, trimmed; parsing serves as a check and its result is dropped.
 */
const clockTime = z
  .string()
  .trim()
  .refine((text) => parseClockTime(text) !== null, 'Time must be in HH:mm format');

const windowShape = z.object({
  gameId: z.string(),
  startTime: clockTime,
  endTime: clockTime,
  maxRooms: z
    .int('حداکثر اتاق باید عدد صحیح باشد')
    .min(1, 'حداکثر اتاق باید دست‌کم ۱ باشد')
    .max(mostRooms, 'حداکثر اتاق باید ۱۰۰۰ یا کمتر باشد'),
  roomLifetimeMinutes: z
    .int('عمر اتاق باید عدد صحیح باشد')
    .min(1, 'عمر اتاق باید دست‌کم ۱ دقیقه باشد')
    .max(longestLifetimeMinutes, 'عمر اتاق باید یک هفته یا کمتر باشد'),
  enabled: z.boolean(),
});

/** The windows of the day in which bots keep rooms open. */
const addFakeRooms: RouteFamily = (api, context) => {
  const { store, memberships } = context;

  // A window can outlive its game in the list: the name is then empty instead of the whole list
  // failing.
  const show = (window: Readonly<FakeRoomWindow>): FakeRoomSchedule => ({
    ...window,
    gameName: store.games.get(window.gameId)?.name ?? '',
  });

  function windowOrRefuse(id: string) {
    const window = store.fakeRoomWindows.get(id);
    if (!window) throw new Refusal('این بازه دیگر وجود ندارد.', 404);
    return window;
  }

  // Creates or replaces a window. `fields` comes from `windowShape`, which drops unknown keys, so
  // an `id` in the body can't replace the one given here.
  function save(id: string, fields: Omit<FakeRoomWindow, 'id'>) {
    const game = store.games.get(fields.gameId);
    if (!game) throw new Refusal('Game not found', 404);
    if (isTool(game.slug)) throw new Refusal('برای ابزارها اتاق فیک باز نمی‌شود.');
    return show(store.fakeRoomWindows.put({ id, ...fields }));
  }

  api.staff('GET', '/admin/fake-room-schedules', () =>
    [...store.fakeRoomWindows.all()].map(show).sort((a, b) => a.startTime.localeCompare(b.startTime)),
  );
  api.staff('POST', '/admin/fake-room-schedules', ({ body }) => save(randomUUID(), body(windowShape)));
  // The body must hold the whole window, as its fields are not merged with the stored ones. An
  // unknown id is refused before the body is checked, because arguments are evaluated from left to
  // right.
  api.staff('PATCH', '/admin/fake-room-schedules/:scheduleId', ({ body, param }) =>
    save(windowOrRefuse(param('scheduleId')).id, body(windowShape)),
  );
  api.staff('DELETE', '/admin/fake-room-schedules/:scheduleId', ({ param }) => {
    const { id } = windowOrRefuse(param('scheduleId'));
    // The rooms are ended while the window is still stored; after this nothing here would lead to
    // them by its id.
    endRoomsOf(context, id);
    store.fakeRoomWindows.delete(id);
    return {};
  });

  api.staff('GET', '/admin/fake-room-treasury', () => {
    const bots = store.users.find('role', 'bot');
    // With 10 bots of which 3 have an entry in `memberships`, this answers 10 and 3.
    return { totalBots: bots.length, busyBots: bots.filter(({ id }) => memberships.has(id)).length };
  });
};

/** Games, their daily limit, shop items, castle levels and rooms of bots, as staff set them. */
export const adminContent: RouteFamily = (api, context) => {
  const { store } = context;
  // Picks the limit out of all play settings, since the schema drops the other keys. It throws if
  // the stored limit is out of range.
  const readGameLimits = () => gameLimits.parse(readPlaySettings(store));

  api.admin('GET', '/admin/games', () => listAdminGames(store));
  api.admin('PATCH', '/admin/games/:gameId', ({ body, param }) =>
    editGame(store, param('gameId'), body(gamePatch)),
  );

  api.admin('GET', '/admin/game-items', () => listAdminShopItems(store));
  api.admin('PATCH', '/admin/game-items/:itemId', ({ body, param }) =>
    editShopItem(store, param('itemId'), body(shopItemPatch)),
  );

  api.admin('GET', '/admin/castle-upgrades', () => listCastleUpgrades(store));
  api.admin('POST', '/admin/castle-upgrades', ({ body }) =>
    addCastleUpgrade(store, body(newCastleUpgradeBody)),
  );
  api.admin('PATCH', '/admin/castle-upgrades/:upgradeId', ({ body, param }) =>
    editCastleUpgrade(store, param('upgradeId'), body(castleUpgradeBody)),
  );

  api.admin('GET', '/admin/game-limits', readGameLimits);
  api.admin('PATCH', '/admin/game-limits', ({ body }) => {
    // The other play settings are spread in first, because `put` is given the whole record.
    store.playSettings.put({ ...readPlaySettings(store), ...body(gameLimits) });
    return readGameLimits();
  });

  addFakeRooms(api, context);
};
