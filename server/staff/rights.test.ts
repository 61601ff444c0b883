import { afterAll, beforeAll, expect, test } from 'vitest';
import type { SignedInAnswer } from '#runtime/rules/records/account.ts';
import type { UserRole } from '#runtime/rules/records/user.ts';
import { createUser } from '../players/account.ts';
import type { BotTraits } from '../store/accounts.ts';
import { createPlayer, signIn, startTestServer, type TestPlayer, type TestServer } from '../testPlayer.ts';

type Caller = 'administrator' | 'observer' | 'player' | 'bot session';

let server: TestServer;
let callers: Record<Caller, TestPlayer>;
/** Accounts that are acted upon, by role; new ones for every row of the table. */
let target: Record<UserRole, string>;

function makeTargets() {
  const make = (role: UserRole, bot: BotTraits | null = null) =>
    createUser(server.context.store, Date.now(), { fullName: role, role, bot }).id;
  target = {
    admin: make('admin'),
    observer: make('observer'),
    normal: make('normal'),
    bot: make('bot', { difficulty: 'easy', excludedGames: [], scoreMultiplier: 1, realName: null }),
  };
}

beforeAll(async () => {
  server = await startTestServer();
  const signInAs = async (phone: string, role: UserRole) => {
    const account = await signIn(server, phone);
    server.give(account, { role });
    return account;
  };
  const observer = await signInAs('+989210000012', 'observer');
  const botId = server.context.store.users.first('role', 'bot')?.id;
  const { body } = await observer.call<SignedInAnswer>('POST', `/admin/bots/${botId}/impersonate`, {});
  callers = {
    administrator: await signInAs('+989210000011', 'admin'),
    observer,
    player: await signInAs('+989210000013', 'normal'),
    'bot session': createPlayer(server, body, observer.device),
  };
});
afterAll(() => server.close());

const staff: Caller[] = ['administrator', 'observer'];
const admins: Caller[] = ['administrator'];
const nobody: Caller[] = [];
const until = { untilDate: '1500/01/01', untilTime: '06:31' };

/** Who may make the call, and the call itself. */
const calls: [may: Caller[], method: string, path: () => string, body?: object][] = [
  [staff, 'GET', () => '/admin/users'],
  [staff, 'GET', () => '/admin/rooms'],
  [admins, 'GET', () => '/admin/locations/provinces'],
  [admins, 'GET', () => '/admin/locations/provinces/1/cities'],
  [admins, 'GET', () => '/admin/presence/peaks'],
  [staff, 'PATCH', () => `/admin/users/${target.normal}`, { fullName: 'x', bio: null, avatarUrl: null }],
  [staff, 'PATCH', () => `/admin/users/${target.normal}`, { phone: '09121112233' }],
  [admins, 'PATCH', () => `/admin/users/${target.normal}`, { xp: 5 }],
  [admins, 'PATCH', () => `/admin/users/${target.normal}`, { role: 'observer' }],
  [admins, 'PATCH', () => `/admin/users/${target.normal}`, { showStaffBadge: false }],
  [admins, 'PATCH', () => `/admin/users/${target.observer}`, { phone: '09121112244' }],
  [admins, 'PATCH', () => `/admin/users/${target.admin}`, { phone: '09121112255' }],
  [nobody, 'PATCH', () => `/admin/users/${target.admin}`, { role: 'normal' }],
  [admins, 'PATCH', () => `/admin/users/${target.normal}/bot-ban`, { botBanned: true }],
  [admins, 'PATCH', () => `/admin/users/${target.normal}/super-vip`, { superVip: true }],
  [staff, 'PATCH', () => `/admin/users/${target.bot}/super-vip`, { superVip: true }],
  [admins, 'GET', () => `/admin/users/${target.normal}/subscription`],
  [staff, 'GET', () => `/admin/users/${target.bot}/subscription`],
  [admins, 'POST', () => `/admin/users/${target.normal}/subscription`, { days: 30 }],
  [staff, 'POST', () => `/admin/users/${target.bot}/subscription`, { days: 30 }],
  [admins, 'GET', () => `/admin/users/${target.normal}/presence`],
  [admins, 'GET', () => `/admin/users/${target.normal}/items`],
  [admins, 'GET', () => `/admin/users/${target.normal}/friends`],
  [staff, 'GET', () => `/admin/users/${target.normal}/timeout`],
  [staff, 'POST', () => `/admin/users/${target.normal}/timeout`, until],
  [staff, 'POST', () => `/admin/users/${target.normal}/chat-ban`, until],
  [staff, 'DELETE', () => `/admin/users/${target.normal}/chat-ban`],
  [admins, 'POST', () => `/admin/users/${target.observer}/timeout`, until],
  [nobody, 'POST', () => `/admin/users/${target.admin}/timeout`, until],
  [staff, 'GET', () => '/admin/bots'],
  [staff, 'POST', () => '/admin/bots'],
  [staff, 'PATCH', () => `/admin/bots/${target.bot}`, { xp: 7, botDifficulty: 'hard' }],
  [staff, 'POST', () => `/admin/bots/${target.bot}/impersonate`],
  [staff, 'GET', () => '/admin/bot-settings'],
  [staff, 'PATCH', () => '/admin/bot-settings', { joinAfterEmptySeconds: 9 }],
  [staff, 'GET', () => '/admin/reports'],
  [staff, 'GET', () => '/chat/support/inbox'],
  [staff, 'GET', () => '/chat/support/agent-name'],
  [staff, 'GET', () => `/chat/${target.normal}?asSupport=1`],
  [admins, 'GET', () => '/admin/room-chats'],
  [admins, 'GET', () => '/admin/rooms/x/messages'],
  [admins, 'POST', () => '/admin/room-chats/bulk-delete', { messageThreshold: 3 }],
  [admins, 'GET', () => '/admin/user-chats'],
  [admins, 'GET', () => `/admin/user-chats/${target.normal}/${target.bot}/messages`],
  [admins, 'POST', () => `/admin/user-chats/${target.normal}/${target.bot}/messages/admin-seen`],
  [admins, 'DELETE', () => `/admin/users/${target.normal}`],
  [admins, 'DELETE', () => `/admin/users/${target.observer}`],
  [nobody, 'DELETE', () => `/admin/users/${target.admin}`],
];

test('staff do what their role allows, to whom it allows it; nobody else does anything', async () => {
  const wrong: string[] = [];
  const names: Caller[] = ['bot session', 'player', 'observer', 'administrator'];
  for (const [may, method, path, body] of calls) {
    makeTargets();
    for (const name of names) {
      const { status } = await callers[name].call(method, path(), body);
      const isRight = may.includes(name) ? status === 200 : status === 403;
      if (!isRight) wrong.push(`${name}: ${method} ${path()} ${JSON.stringify(body)} → ${status}`);
    }
  }
  expect(wrong).toEqual([]);
});
