// Measures how long each GET call of players and staff occupies the server's main thread, on which all matches run:
//   node --import ./server/runTypeScript.mjs server/bench/reads.ts [part of the path] [--data folder]
// The server has a copy of the data in the folder, which year.ts has made, or 20,000 players, the calling one with 1,000
// friends. Needs Linux; ends by itself after a minute.
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync, rmSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import { startServer } from '../server.ts';
import { createDevice } from '../testPlayer.ts';
import { addCrowdFiles } from './crowdFiles.ts';
import { fillCrowd, openCrowdRooms } from './crowdRecords.ts';
import { crowdPhones } from './crowdWords.ts';
import { createDataFolder } from './dataFolder.ts';
import { answerShape, type Order } from './readsJob.ts';

const callsEach = 15;
/** V8 first has to compile what all calls share. */
const warmUpCalls = 300;
const allowedMs = 2;

const { positionals, values } = parseArgs({ allowPositionals: true, options: { data: { type: 'string' } } });
const [part = ''] = positionals;
const dataFolder = createDataFolder(values.data);
const server = await startServer({
  port: 0,
  host: '127.0.0.1',
  page: null,
  isProduction: false,
  callsPerSecond: 1000,
  dataFolder,
});
const { context, port } = server;
const { sessions, store } = context;
if (!values.data) fillCrowd(context);
await addCrowdFiles(context);
openCrowdRooms(context);

const device = createDevice();
const driver = fork(fileURLToPath(new URL('readsDriver.ts', import.meta.url)));

function signIn(phone: string) {
  const found = store.users.first('phone', phone);
  if (!found) throw new Error(`Nobody has the number ${phone}.`);
  const user = store.users.put({ ...found, superVip: true });
  return { id: user.id, token: sessions.openOnly(user.id, device.publicKeyJwk) };
}

function idOf(record: { id: string } | undefined): string {
  if (!record) throw new Error('The crowd lacks a record.');
  return record.id;
}

const player = signIn(crowdPhones.player);
const admin = signIn(crowdPhones.admin);
const friendId = store.friendships.find('user', player.id)[0]?.userIds.find((id) => id !== player.id);
const gameId = idOf(store.games.first('slug', 'ludo'));
const closedRoomId = idOf(store.roomChats.last('list', 'closed'));
const roomId = idOf(store.rooms.all().next().value);
const [userA, userB] = store.friendships.all().next().value?.userIds ?? [];
const [upload] = store.uploads.all();
const picture = encodeURIComponent(`http://127.0.0.1:${port}/uploads/Nuvaro/${idOf(upload)}`);

const ofPlayers = [
  '/auth/me',
  '/settings',
  '/games',
  '/games/leaderboard',
  '/games/online-count',
  '/games/results/recent',
  '/games/castle/requirements',
  '/games/collector/status',
  `/games/${gameId}/rooms?includeCapacity=true`,
  '/rooms/current-membership',
  '/rooms/vip-access',
  `/rooms/${roomId}`,
  '/friends',
  '/friends/support',
  '/friends/requests/sent',
  '/notifications',
  `/chat/${friendId}`,
  `/users/${friendId}/profile`,
  '/reports/mine',
  '/referrals/summary',
  '/subscriptions/me',
  '/shop/game-items',
  '/shop/game-items/inventory?gameSlug=ludo',
  '/shop/game-items/pending-effects',
  '/push/vapid-public-key',
  '/locations/provinces',
  '/locations/provinces/8/cities',
  `/uploads/image?url=${picture}`,
];
const ofStaff = [
  '/admin/users',
  '/admin/users?etag=',
  `/admin/users/${player.id}/timeout`,
  `/admin/users/${player.id}/chat-ban`,
  `/admin/users/${player.id}/subscription`,
  `/admin/users/${player.id}/items`,
  `/admin/users/${player.id}/friends`,
  `/admin/users/${userA}/presence`,
  '/admin/presence/peaks',
  '/admin/rooms',
  '/admin/rooms?etag=',
  '/admin/room-chats',
  `/admin/rooms/${closedRoomId}/messages`,
  '/admin/user-chats',
  `/admin/user-chats/${userA}/${userB}/messages`,
  '/chat/support/inbox',
  '/chat/support/inbox?welcomes=1',
  '/chat/support/agent-name',
  `/chat/${userA}?asSupport=1`,
  '/admin/reports',
  '/admin/payments',
  '/admin/sms/credit',
  '/admin/bots',
  '/admin/bot-settings',
  '/admin/bot-flow',
  '/admin/bot-flow/games',
  '/admin/fake-room-schedules',
  '/admin/fake-room-treasury',
  '/admin/games',
  '/admin/game-items',
  '/admin/castle-upgrades',
  '/admin/locations/provinces',
  '/admin/locations/provinces/8/cities',
  '/admin/ai-settings',
  '/admin/ai-settings/credit',
  '/admin/lockdown',
  '/admin/announcement',
  '/admin/release',
  '/admin/game-limits',
  '/admin/system/metrics',
  '/admin/system/connectivity-probe',
  '/admin/system/ftp-browse?path=chat_upload',
  '/admin/system/fs-browse',
  '/admin/system/fs-content?path=notes.txt',
];

/** Milliseconds of processor time that this process's main thread has used. */
const mainThreadMs = () => Number(readFileSync('/proc/self/schedstat', 'utf8').split(' ', 1)[0]) / 1e6;

/** On a busy server somebody comes or goes between any two calls, so lists of people are never unchanged. */
function letSomebodyCome(index: number) {
  const user = store.users.first('phone', `+9893${10_000_000 + index}`);
  if (user) store.users.put({ ...user, lastSeenAt: new Date().toISOString() });
}

/** Longest time for which nothing else had its turn, until the returned function is called. */
function watchTurns() {
  let [longest, last] = [0, performance.now()];
  let next = setImmediate(function turn() {
    const time = performance.now();
    longest = Math.max(longest, time - last);
    last = time;
    next = setImmediate(turn);
  });
  return () => {
    clearImmediate(next);
    return longest;
  };
}

/** Medians of several calls. A path that ends with "etag=" is asked for as by a client that has the last list. */
async function measure(path: string, token: string, calls: number) {
  const whole: number[] = [];
  const stretches: number[] = [];
  let known = '';
  for (let index = 0; index < calls * 2; index += 1) {
    const order: Order = {
      url: `http://127.0.0.1:${port}`,
      privateKey: device.privateKey,
      token,
      path: path + known,
    };
    letSomebodyCome(index);
    // Watching costs time itself, so each call is made twice.
    const stopWatching = index % 2 === 1 ? watchTurns() : null;
    const before = mainThreadMs();
    driver.send(order);
    const [message] = await once(driver, 'message');
    if (stopWatching) stretches.push(stopWatching());
    else whole.push(mainThreadMs() - before);
    const { etag, status } = answerShape.parse(message);
    if (status >= 400) throw new Error(`GET ${path} was refused: ${status}.`);
    if (path.endsWith('etag=')) known = etag?.replaceAll('"', '') ?? '';
  }
  return [whole, stretches].map((times) => times.sort((one, other) => one - other)[calls >> 1] ?? 0);
}

try {
  console.log(
    'Milliseconds of the main thread for each call, and the longest of them without a pause for other work.',
  );
  await measure('/auth/me', player.token, warmUpCalls);
  for (const [paths, token] of [
    [ofPlayers, player.token],
    [ofStaff, admin.token],
  ] as const) {
    for (const path of paths.filter((one) => one.includes(part))) {
      await measure(path, token, 5);
      const [whole = 0, stretch = 0] = await measure(path, token, callsEach);
      const shown = path.replaceAll(/[0-9a-f]{8}-[0-9a-f-]{27}/g, ':id').slice(0, 50);
      console.log(
        `${shown.padEnd(52)}${whole.toFixed(2).padStart(8)}${stretch.toFixed(2).padStart(8)}${whole > allowedMs ? ' !' : ''}`,
      );
    }
  }
} finally {
  driver.kill();
  await server.close();
  rmSync(dataFolder, { recursive: true });
}
process.exit();
