/*
 * Checks over HTTP who may call the staff routes, and on whom. A table holds the allowed callers,
 * path parameters, body and expected status of a call; the first test sends each row as five
 * callers, from a visitor without a session to an administrator, and gathers the wrong answers.
 * The second puts the observer in a timeout and expects his rows to be refused. One server serves
 * both tests, the callers are new for each test, and makeTargets replaces what is acted upon
 * before each table call, so parameters and bodies are functions that read the ids late.
 */
import { randomUUID } from 'node:crypto';
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { emptyFlow } from '#rules/bot-flow/nodes.ts';
import type { SignedInAnswer } from '#rules/records/account.ts';
import type { UserRole } from '#rules/records/user.ts';
import type { MethodOf, Path } from '#rules/rest/routes.ts';
import { createUser } from '../players/account.ts';
import { createRoom } from '../rooms/entry.ts';
import { until } from '../rooms/testTable.ts';
import { requestFriendship } from '../social/friends.ts';
import type { BotTraits } from '../store/accounts.ts';
import {
  call,
  createPlayer,
  signIn,
  startTestServer,
  type TestPlayer,
  type TestServer,
} from '../testPlayer.ts';

/**
 * All but the visitor are signed in. A bot session is what an observer gets by impersonating a
 * bot, and no row of the table grants it anything.
 */
type Caller = 'visitor' | 'bot session' | 'player' | 'observer' | 'administrator';

let server: TestServer;
let callers: Record<Exclude<Caller, 'visitor'>, TestPlayer>;
/** Ids of what is acted upon: an account of each role, and things that belong to the player. New for every call. */
let target: Record<UserRole | 'room' | 'request' | 'city' | 'window' | 'file', string>;
let gameId: string;
let castleLevelId: string;

/**
 * Creates the accounts and belongings in the store, without going through the calls under test. It
 * runs before each table call because an allowed call may delete or change its target, and the
 * next caller must find it whole. The accounts of earlier calls are not removed here; target just
 * moves on to the new ones.
 */
function makeTargets() {
  const { context } = server;
  const { store } = context;
  const make = (role: UserRole, bot: BotTraits | null = null) =>
    createUser(store, Date.now(), { fullName: role, role, bot });
  const [admin, observer, normal] = [make('admin'), make('observer'), make('normal')];
  const bot = make('bot', { difficulty: 'easy', excludedGames: [], scoreMultiplier: 1, realName: null });
  const room = createRoom(context, normal, gameId);
  requestFriendship(context, normal, observer);
  store.roomChats.put({ id: room.id, name: '', gameId, maxPlayers: 2 });
  const createdAt = new Date().toISOString();
  const itemId = 'football_disc_blue_star';
  store.ownedItems.put({
    id: `${normal.id}:${itemId}`,
    userId: normal.id,
    itemId,
    isEffectPending: false,
    createdAt,
  });
  for (const { id: reportedId } of [normal, observer, admin]) {
    const reporterId = bot.id;
    store.reports.put({ id: `${reporterId}:${reportedId}`, reporterId, reportedId, reason: 'x', createdAt });
  }
  const city = store.cities.put({ id: String(store.cities.size + 1000), provinceId: 1, name: randomUUID() });
  const window = store.fakeRoomWindows.put({ id: randomUUID(), ...fakeRooms() });
  for (const folder of ['files', 'uploads']) {
    // Written again for each call, since an allowed delete removes it. Both folders must exist
    // already: writeFileSync makes files, not folders.
    writeFileSync(join(context.options.dataFolder, folder, 'note.txt'), 'x');
  }
  target = {
    admin: admin.id,
    observer: observer.id,
    normal: normal.id,
    bot: bot.id,
    room: room.id,
    request: store.friendRequests.last('sender', normal.id)?.id ?? '',
    city: city.id,
    window: window.id,
    file: 'note.txt',
  };
}

beforeAll(async () => {
  server = await startTestServer();
  const { store } = server.context;
  gameId = [...store.games.all()].find(({ slug }) => slug === 'chess')?.id ?? '';
  castleLevelId = [...store.castleUpgrades.all()][0]?.id ?? '';
});
beforeEach(async () => {
  // Signs in with a phone number not used before and sets the role afterwards, so neither test
  // inherits the changes the other made to its callers.
  const signInAs = async (role: UserRole) => {
    const account = await signIn(server, newPhone());
    server.give(account, { role });
    return account;
  };
  const observer = await signInAs('observer');
  // Some bot must be in the store from the start, as makeTargets has not run before the first
  // test. The session built from the answer below keeps the observer's device, whose proof goes
  // with the token in statusOf.
  const botId = server.context.store.users.first('role', 'bot')?.id;
  const { body } = await observer.call<SignedInAnswer>('POST', `/admin/bots/${botId}/impersonate`, {});
  callers = {
    administrator: await signInAs('admin'),
    observer,
    player: await signInAs('normal'),
    'bot session': createPlayer(server, body, observer.device),
  };
});
afterAll(() => server.close());

const staff: Caller[] = ['observer', 'administrator'];
const admins: Caller[] = ['administrator'];
const nobody: Caller[] = [];
/**
 * A date in the Persian calendar: year 1500 begins in 2121, so timeouts and bans made with it do
 * not run out during the tests.
 */
const until2121 = { untilDate: '1500/01/01', untilTime: '06:31' };
/**
 * A function, since gameId has no value yet when the module is loaded. It serves as the stored
 * window in makeTargets and as the body of the calls that add or change one.
 */
const fakeRooms = () => ({
  gameId,
  startTime: '01:00',
  endTime: '01:05',
  maxRooms: 1,
  roomLifetimeMinutes: 1,
  enabled: false,
});
let lastPhone = 9_121_112_200;
function newPhone() {
  // Grows by one for every call, so no two sign-ins or patches share a number. The zero in front
  // is added as text, as a number cannot keep it.
  lastPhone += 1;
  return `0${lastPhone}`;
}
const castleLevel = { requiredScores: {}, requiredPlayerLevel: null, rewardItemIds: [] };

interface Case {
  may: Caller[];
  /** Values of the path's parameters, in order. */
  to?: () => string[];
  query?: string;
  body?: () => object;
  /** Of the call to those who may make it. */
  status?: number;
}

/**
 * The condition is true for every path and is there to make the type spread over the union: each
 * path is joined to its own methods. Without it, MethodOf would see all the paths together, and
 * the result could pair a method with a path that lacks it.
 */
type CallOf<P extends Path> = P extends Path ? `${MethodOf<P>} ${P}` : never;
/**
 * These calls must have a row, by the Record in the type of the table. Others, such as GET
 * /chat/:friendId, may have one, because their part of the type is Partial.
 */
type StaffCall = CallOf<Extract<Path, `/admin/${string}` | `/chat/support/${string}`>>;

/**
 * Parameters for the paths. They read target when called, so a row built at load time gets the ids
 * of the latest makeTargets.
 */
const { normal, observer, admin, bot } = {
  normal: () => [target.normal],
  observer: () => [target.observer],
  admin: () => [target.admin],
  bot: () => [target.bot],
};
/** The observer who makes the calls, not another one. */
const observerHimself = () => [callers.observer.id];
const pair = () => [target.normal, target.bot];
const file = () => ({ path: target.file });
/**
 * For lockdown and announcement alike. Both are sent as not enabled, and the same server has to
 * answer the rows after them.
 */
const message = () => ({ enabled: false, message: 'x' });

/** Who may make each call, and to whom. The compiler demands a row for every new call. */
const rights: Record<StaffCall, Case[]> & Partial<Record<CallOf<Path>, Case[]>> = {
  'GET /admin/users': [{ may: staff }],
  'PATCH /admin/users/:userId': [
    { may: staff, to: normal, body: () => ({ fullName: 'x', bio: null, avatarUrl: null }) },
    { may: staff, to: normal, body: () => ({ phone: newPhone() }) },
    { may: admins, to: normal, body: () => ({ xp: 5 }) },
    { may: admins, to: normal, body: () => ({ role: 'observer' }) },
    { may: admins, to: normal, body: () => ({ showStaffBadge: false }) },
    { may: admins, to: observer, body: () => ({ phone: newPhone() }) },
    { may: staff, to: observerHimself, body: () => ({ fullName: 'x', bio: null, avatarUrl: null }) },
    { may: staff, to: observerHimself, body: () => ({ phone: newPhone() }) },
    ...[{ role: 'observer' }, { gem: 5 }, { castleLevel: 2 }, { showStaffBadge: false }].map((patch) => ({
      may: admins,
      to: observerHimself,
      // One case for each patch, because a single body with all four could be refused for one
      // field and hide that another is open to the observer himself. The role sent is the one he
      // already has, so the rows after it still find him an observer.
      body: () => patch,
    })),
    { may: admins, to: admin, body: () => ({ phone: newPhone() }) },
    { may: nobody, to: admin, body: () => ({ role: 'normal' }) },
  ],
  'DELETE /admin/users/:userId': [
    { may: admins, to: normal },
    { may: admins, to: observer },
    { may: nobody, to: admin },
  ],
  'PATCH /admin/users/:userId/bot-ban': [{ may: admins, to: normal, body: () => ({ botBanned: true }) }],
  'PATCH /admin/users/:userId/super-vip': [
    { may: admins, to: normal, body: () => ({ superVip: true }) },
    { may: admins, to: observerHimself, body: () => ({ superVip: true }) },
    { may: staff, to: bot, body: () => ({ superVip: true }) },
  ],
  'GET /admin/users/:userId/subscription': [
    { may: admins, to: normal },
    { may: staff, to: bot },
  ],
  'POST /admin/users/:userId/subscription': [
    { may: admins, to: normal, body: () => ({ days: 30 }) },
    { may: staff, to: bot, body: () => ({ days: 30 }) },
  ],
  'GET /admin/users/:userId/presence': [{ may: admins, to: normal }],
  'GET /admin/users/:userId/items': [{ may: admins, to: normal }],
  'DELETE /admin/users/:userId/items/:itemId': [
    { may: admins, to: () => [target.normal, 'football_disc_blue_star'] },
  ],
  'GET /admin/users/:userId/friends': [{ may: admins, to: normal }],
  'POST /admin/users/:userId/friends/requests/:requestId/accept': [
    { may: admins, to: () => [target.normal, target.request] },
  ],
  'GET /admin/users/:userId/timeout': [{ may: staff, to: normal }],
  'POST /admin/users/:userId/timeout': [
    { may: staff, to: normal, body: () => until2121 },
    { may: admins, to: observer, body: () => until2121 },
    { may: nobody, to: admin, body: () => until2121 },
  ],
  'DELETE /admin/users/:userId/timeout': [
    { may: staff, to: normal },
    { may: admins, to: observer },
    { may: admins, to: observerHimself },
  ],
  'GET /admin/users/:userId/chat-ban': [{ may: staff, to: normal }],
  'POST /admin/users/:userId/chat-ban': [
    { may: staff, to: normal, body: () => until2121 },
    { may: admins, to: observer, body: () => until2121 },
  ],
  'DELETE /admin/users/:userId/chat-ban': [
    { may: staff, to: normal },
    { may: admins, to: observer },
    { may: admins, to: observerHimself },
  ],
  'GET /admin/presence/peaks': [{ may: admins }],
  'GET /admin/reports': [{ may: staff }],
  'DELETE /admin/reports/:reportedId': [
    { may: staff, to: normal },
    { may: admins, to: observer },
    { may: admins, to: admin },
  ],
  'GET /admin/payments': [{ may: staff }],

  'GET /admin/rooms': [{ may: staff }],
  'DELETE /admin/rooms/:roomId': [{ may: staff, to: () => [target.room] }],
  'GET /admin/rooms/:roomId/messages': [{ may: admins, to: () => [target.room] }],
  'DELETE /admin/rooms/:roomId/messages': [{ may: admins, to: () => [target.room] }],
  'GET /admin/room-chats': [{ may: admins }],
  'POST /admin/room-chats/bulk-delete': [{ may: admins, body: () => ({ messageThreshold: 3 }) }],
  'GET /admin/user-chats': [{ may: admins }],
  'GET /admin/user-chats/:userA/:userB/messages': [{ may: admins, to: pair }],
  'POST /admin/user-chats/:userA/:userB/messages/admin-seen': [{ may: admins, to: pair }],
  'GET /chat/support/inbox': [{ may: staff }],
  'GET /chat/support/agent-name': [{ may: staff }],
  'PATCH /chat/support/agent-name': [{ may: staff, body: () => ({ name: 'x' }) }],
  'GET /chat/:friendId': [{ may: staff, to: normal, query: '?asSupport=1' }],
  'POST /chat/:friendId/messages': [
    { may: staff, to: normal, body: () => ({ message: 'x', asSupport: true }) },
  ],

  'GET /admin/bots': [{ may: staff }],
  'POST /admin/bots': [{ may: staff }],
  'PATCH /admin/bots/:botId': [
    { may: staff, to: bot, body: () => ({ xp: 7, botDifficulty: 'hard' }) },
    { may: staff, to: admin, body: () => ({ xp: 7 }), status: 404 },
  ],
  'DELETE /admin/bots/:botId': [
    { may: staff, to: bot },
    { may: staff, to: normal, status: 404 },
  ],
  'POST /admin/bots/:botId/impersonate': [
    { may: staff, to: bot },
    { may: staff, to: admin, status: 404 },
  ],
  'GET /admin/bot-flow': [{ may: staff }],
  'PUT /admin/bot-flow': [{ may: staff, body: () => emptyFlow }],
  'GET /admin/bot-flow/games': [{ may: staff }],
  'GET /admin/bot-settings': [{ may: staff }],
  'PATCH /admin/bot-settings': [{ may: staff, body: () => ({ joinAfterEmptySeconds: 9 }) }],
  'GET /admin/ai-settings': [{ may: admins }],
  'PATCH /admin/ai-settings': [{ may: admins, body: () => ({ enabled: false }) }],
  'GET /admin/ai-settings/credit': [{ may: admins }],
  // Without a key there is nothing to test.
  'POST /admin/ai-settings/test': [{ may: admins, status: 400 }],

  'GET /admin/games': [{ may: admins }],
  'PATCH /admin/games/:gameId': [{ may: admins, to: () => [gameId], body: () => ({ vip: false }) }],
  'GET /admin/game-items': [{ may: admins }],
  'PATCH /admin/game-items/:itemId': [
    {
      may: admins,
      to: () => ['football_disc_blue_star'],
      body: () => ({ name: 'x', priceGems: 5, isActive: true }),
    },
  ],
  'GET /admin/castle-upgrades': [{ may: admins }],
  'POST /admin/castle-upgrades': [{ may: admins, body: () => ({ level: 1, ...castleLevel }) }],
  'PATCH /admin/castle-upgrades/:upgradeId': [
    { may: admins, to: () => [castleLevelId], body: () => castleLevel },
  ],
  'GET /admin/game-limits': [{ may: admins }],
  'PATCH /admin/game-limits': [{ may: admins, body: () => ({ freeDailyGameLimit: 10 }) }],
  'GET /admin/fake-room-schedules': [{ may: staff }],
  'POST /admin/fake-room-schedules': [{ may: staff, body: fakeRooms }],
  'PATCH /admin/fake-room-schedules/:scheduleId': [
    { may: staff, to: () => [target.window], body: fakeRooms },
  ],
  'DELETE /admin/fake-room-schedules/:scheduleId': [{ may: staff, to: () => [target.window] }],
  'GET /admin/fake-room-treasury': [{ may: staff }],

  'GET /admin/lockdown': [{ may: admins }],
  'PATCH /admin/lockdown': [{ may: admins, body: message }],
  'GET /admin/announcement': [{ may: admins }],
  'PATCH /admin/announcement': [{ may: admins, body: message }],
  'GET /admin/release': [{ may: admins }],
  'PATCH /admin/release': [{ may: admins, body: () => ({ softUpdateEnabled: false }) }],
  'GET /admin/locations/provinces': [{ may: admins }],
  'GET /admin/locations/provinces/:provinceId/cities': [{ may: admins, to: () => ['1'] }],
  'POST /admin/locations/cities': [{ may: admins, body: () => ({ provinceId: 1, name: randomUUID() }) }],
  'PATCH /admin/locations/cities/:cityId': [
    { may: admins, to: () => [target.city], body: () => ({ name: randomUUID() }) },
  ],
  'DELETE /admin/locations/cities/:cityId': [{ may: admins, to: () => [target.city] }],
  'GET /admin/system/metrics': [{ may: admins }],
  'GET /admin/system/connectivity-probe': [{ may: admins, query: '?cb=1' }],
  'GET /admin/system/ftp-browse': [{ may: staff }],
  'POST /admin/system/ftp-delete': [{ may: staff, body: file }],
  'GET /admin/system/fs-browse': [{ may: staff }],
  'POST /admin/system/fs-delete': [{ may: staff, body: file }],
  'GET /admin/system/fs-content': [{ may: staff, query: '?path=note.txt' }],
  'GET /admin/sms/credit': [{ may: admins }],
};

/**
 * Sends one request as the caller and returns its status. A visitor goes without a session; the
 * others send their token and a proof made anew for this request. Without a body neither the
 * content type nor a body is set, as fetch throws for a GET that has one.
 */
async function statusOf(name: Caller, method: string, path: string, body?: object) {
  if (name === 'visitor') return (await call(server, method, path, body)).status;
  const { device, token } = callers[name];
  const response = await fetch(`${server.url}/api${path}`, {
    method,
    headers: {
      Authorization: `Bearer ${token}`,
      'x-pop': device.prove(),
      ...(body && { 'Content-Type': 'application/json' }),
    },
    body: body && JSON.stringify(body),
  });
  return response.status;
}

test('staff do what their role allows, to whom it allows it; nobody else does anything', async () => {
  const wrong: string[] = [];
  const names: Caller[] = ['visitor', 'bot session', 'player', 'observer', 'administrator'];
  for (const [name, cases] of Object.entries(rights)) {
    const [method = '', template = ''] = name.split(' ');
    for (const { body, may, query = '', status: allowed = 200, to } of cases) {
      for (const caller of names) {
        makeTargets();
        const values = to?.() ?? [];
        // Takes the values from left to right. With 17 and football_disc_blue_star,
        // /admin/users/:userId/items/:itemId becomes
        // /admin/users/17/items/football_disc_blue_star. The shift empties the array, so the row's
        // function has to return a new one each time.
        const path = template.replace(/:\w+/g, () => values.shift() ?? '') + query;
        const sent = body?.();
        const status = await statusOf(caller, method, path, sent);
        // These codes are demanded exactly, so a 400 or 404 counts as wrong here. Where staff get
        // 404 for a target that is no bot, a player must still get 403.
        const refused = caller === 'visitor' ? 401 : 403;
        if (status !== (may.includes(caller) ? allowed : refused)) {
          wrong.push(`${caller}: ${method} ${path} ${JSON.stringify(sent)} → ${status}`);
        }
      }
    }
  }
  expect(wrong).toEqual([]);
});

test('an observer in a timeout has no staff rights, but reads what every player may', async () => {
  const { observer } = callers;
  const heard: string[] = [];
  const socket = observer.connect().onAny((name: string) => heard.push(name));
  // The server keeps him in a room named by his id. The client's own connected flag alone would
  // not show that he has joined it.
  const isConnected = () => server.context.io.of('/').adapter.rooms.has(observer.id);
  await until('he is connected', isConnected);
  const path = `/admin/users/${observer.id}/timeout`;
  await callers.administrator.call('POST', path, until2121);
  const statuses: string[] = [];
  for (const [name, cases] of Object.entries(rights)) {
    const [method = '', template = ''] = name.split(' ');
    // Rows that otherwise give him 404 are included, and the expected status of the row is not
    // read: in a timeout he must get 403 for all of them.
    for (const { body, may, query = '', to } of cases.filter(({ may }) => may.includes('observer'))) {
      makeTargets();
      const values = to?.() ?? [];
      const path = template.replace(/:\w+/g, () => values.shift() ?? '') + query;
      const status = await statusOf('observer', method, path, body?.());
      if (status !== 403) statuses.push(`${name} ${may} → ${status}`);
    }
  }
  expect(statuses).toEqual([]);
  for (const path of ['/auth/me', '/friends', '/games']) {
    expect((await observer.call('GET', path)).status).toBe(200);
  }
  // The bot session came from his impersonation. It must be refused even on a path where the
  // observer himself is still answered.
  expect((await callers['bot session'].call('GET', '/auth/me')).status).toBe(401);

  // Waits for both ends, the client's flag and the server's room, before a message is sent. A
  // message sent while he is disconnected would be missed for that reason and prove nothing about
  // his rights.
  await until('he is connected again', () => socket.connected && isConnected());
  const writeToSupport = async () => {
    const { body } = await callers.player.call<{ id: string }[]>('GET', '/friends');
    await callers.player.call('POST', `/chat/${body[0]?.id}/messages`, { message: 'x' });
  };
  await writeToSupport();
  await callers.administrator.call('DELETE', path);
  await until('he is among the staff again', () => socket.connected && isConnected());
  // Checked after he has reconnected, so an event of the first message that came late would be
  // found as well. The second message then shows that this socket does hear the event, and that
  // its absence before came from the timeout.
  expect(heard).not.toContain('direct-chat:new-message');
  await writeToSupport();
  await until('he hears it', () => heard.includes('direct-chat:new-message'));
  socket.close();
});
