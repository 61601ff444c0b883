// Makes the data of a server that has run for months, with 5,000 players, 10,000 direct messages and 2,500 rooms with a
// chat a day: 8 million records after a year, which take some minutes, 1 GB of memory and 5 GB on the disk.
//   npx tsx server/bench/year.ts <new folder> [months=12]
// Start a server on it with --data <folder>, and sign in as 09120000001 (administrator), 09120000002 (observer), or
// 09120000003 and 09120000004: they have written to each other most. The first two play ludo and the others chess; these
// matches go on for whoever returns within a minute of the start.
import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { gameCatalogue } from '#rules/catalogue.ts';
import { createRandom } from '#rules/random.ts';
import { crowdPhones } from './crowdWords.ts';
import { addBot, addSupport, countOnline, visit } from './year/people.ts';
import { createPictures } from './year/pictures.ts';
import { playInRoom } from './year/play.ts';
import { buyItem, buyProduct } from './year/purchases.ts';
import { createRows, type Rows } from './year/rows.ts';
import { openRoom } from './year/running.ts';
import {
  ask,
  askForFriendship,
  askSupport,
  register,
  report,
  writeToBestFriend,
  writeToFriend,
} from './year/talk.ts';
import { dayMs, hourMs, type PlayedGame, type Year } from './year/year.ts';

const daysAMonth = 365 / 12;
const botCount = 40;

/** How often each thing happens a day. */
const daily: [times: number, happen: (year: Year, time: number) => void][] = [
  [300, register],
  [5000, visit],
  [9800, writeToFriend],
  [200, writeToBestFriend],
  [800, askForFriendship],
  [2500, playInRoom],
  [50, askSupport],
  [15, report],
  [70, buyProduct],
  [30, buyItem],
  [24, countOnline],
];
const stepsADay = 10_000;
/** The last visits, matches and orders end before the server is stopped. */
const quietMs = hourMs;

function addGames(rows: Rows): PlayedGame[] {
  return Object.values(gameCatalogue).flatMap((game) => {
    const { maxPlayers, minPlayers, name, pointRules, slug, status, superVip, type, vip } = game;
    const id = randomUUID();
    rows.put('games', { id, slug, name, status, vip, superVip });
    const isPlayed = type === 'game' && status === 'active';
    return isPlayed ? [{ id, slug, minPlayers, maxPlayers, points: pointRules.base_points }] : [];
  });
}

const knownAccounts = [
  { fullName: 'مدیر', phone: crowdPhones.admin, role: 'admin' },
  { fullName: 'ناظر', phone: crowdPhones.observer, role: 'observer' },
  { fullName: 'بازیکن', phone: crowdPhones.player },
  { fullName: 'دوست', phone: '+989120000004' },
];

const [dataFolder, ...settings] = process.argv.slice(2);
const months = Number(new URLSearchParams(settings.join('&')).get('months') ?? 12);
if (!dataFolder || existsSync(dataFolder) || !(months > 0)) {
  console.error('Usage: year.ts <new folder> [months=12]');
  process.exit(1);
}
mkdirSync(dataFolder, { recursive: true });
const begun = performance.now();
const end = Date.now();
const days = Math.round(months * daysAMonth);
const start = end - quietMs - days * dayMs;

const rows = createRows(join(dataFolder, 'nuvaro.sqlite'));
const fresh = {
  rows,
  random: createRandom(1),
  pictures: await createPictures(dataFolder, rows),
  end,
  games: addGames(rows),
  bots: [],
  regulars: [],
  registered: 0,
  visits: 0,
  waiting: null,
};
const support = addSupport(fresh, start);
const year: Year = { ...fresh, support };
for (let index = 0; index < botCount; index += 1) year.bots.push(addBot(year, start, index));
for (const account of knownAccounts) register(year, start, account).readUntil = end - 12 * hourMs;
const [admin, observer, player, friend] = year.regulars;
const [bot] = year.bots;
if (!admin || !observer || !player || !friend || !bot) throw new Error('Somebody is missing.');
ask(year, start, player, friend, 'accepted');

for (let step = 0; step < days * stepsADay; step += 1) {
  const time = start + (step * dayMs) / stepsADay;
  for (const [index, [times, happen]] of daily.entries()) {
    const isDue = Math.floor(((step + 1) * times) / stepsADay) > Math.floor((step * times) / stepsADay);
    // Messages of a conversation have different times.
    if (isDue) happen(year, time + index);
  }
}

openRoom(year, 'ludo', [admin, observer, bot]);
openRoom(year, 'chess', [player, friend]);
rows.put('matchPulses', { id: 'latest', at: end });
const count = rows.finish();
const seconds = Math.round((performance.now() - begun) / 1000);
console.log(`${count} records of ${days} days were written in ${seconds} s.`);
