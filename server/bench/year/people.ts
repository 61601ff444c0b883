/*
 * Creates the accounts of the year's data and keeps their later life going: visits, new devices
 * and the hourly count of who is online. A new player gets an account, a session and a place among
 * the regulars, whose places take turns to visit; whoever loses his place stays in the data but
 * visits no more. Bots and the support account get neither session nor place. The running number
 * of accounts is shared by all of them and decides ids, codes, names and much of the profiles, so
 * accounts must be made one after another.
 */
import { generateKeyPairSync, randomBytes, randomUUID } from 'node:crypto';
import { supportUserId } from '#rules/sharedRules.ts';
import { families, iso, names, nth, places } from '../crowdWords.ts';
import { choose, dayMs, hourMs, type PlayedGame, type Year } from './year.ts';

/**
 * Must equal the daily number of visits in year.ts: only then does each place have its turn once a
 * day, at the same hour.
 */
const regularsAtMost = 5000;
/** They never stay away. */
const lasting = 10;
const keptVisitDays = 30;
/**
 * Fixed at 3 hours 30 minutes ahead of UTC: 21:00 UTC is 00:30 there and belongs to the next day.
 */
const tehranOffsetMs = 3.5 * hourMs;

/**
 * Only those fields that are read or changed after the account is made; its record has many more.
 */
export interface Account {
  id: string;
  userId: string;
  fullName: string;
  avatarUrl: string | null;
  gem: number;
  xp: number;
  subscriptionUntil: string | null;
  lastLoginAt: string | null;
  lastSeenAt: string | null;
}

interface Session {
  id: string;
  createdAt: string;
  ended: 'moved' | null;
  endedAt?: string;
}

export interface Player {
  account: Account;
  isBot: boolean;
  isRegular: boolean;
  favourite: PlayedGame;
  /** When he last read his messages, before the server was stopped. */
  readUntil: number;
  /**
   * The position tells which row to replace or remove when the player signs in on another device.
   */
  session: { position: number; record: Session } | null;
  friends: Player[];
  /** Players whom he has asked to be friends, or who have asked him. */
  asked: Set<Player>;
  /** Positions of his latest results. */
  results: number[];
  /** Total points by game id. */
  scores: Map<string, { id: string; score: number }>;
  monthlyPoints: { id: string; month: number; points: number } | null;
  dailyStarts: { id: string; day: number; count: number } | null;
}

/** Days since the epoch in Tehran. */
export const tehranDay = (time: number) => Math.floor((time + tehranOffsetMs) / dayMs);

/**
 * 54 characters, without those that are easily confused: i, l, o, I, L, O, 0 and 1.
 */
const codeAlphabet = 'abcdefghjkmnpqrstuvwxyzABCDEFGHJKMNPQRSTUVWXYZ23456789';

/** Different for each number. */
function inviteCode(index: number): string {
  // The factor shares no divisor with 54, so numbers below 54 ** 5, about 459 million, all give
  // different results, yet neighbours look unrelated. The letters are the digits of the result in
  // base 54, lowest first: number 1 gives 15,485,863, whose remainder 13 is the letter q.
  let rest = (index * 15_485_863) % codeAlphabet.length ** 5;
  return Array.from({ length: 5 }, () => {
    const letter = codeAlphabet[rest % codeAlphabet.length];
    rest = Math.floor(rest / codeAlphabet.length);
    return letter;
  }).join('');
}

function addAccount(year: Pick<Year, 'registered' | 'rows'>, time: number, given: object): Account {
  // Counted first, because the user id and the invite code below are both made from the new
  // number, which therefore starts at 1.
  year.registered += 1;
  const createdAt = iso(time);
  // Begins with the values of an empty profile; what the caller gives comes last and replaces
  // them. The user id always has 12 digits, since the remainder added to 200 billion stays below
  // 800 billion.
  const account = {
    id: randomUUID(),
    userId: String(200_000_000_000 + ((year.registered * 15_485_863) % 800_000_000_000)),
    phone: null,
    role: 'normal',
    fullName: '',
    avatarUrl: null,
    gem: 0,
    xp: 0,
    birthDateShamsi: null,
    gender: null,
    province: null,
    city: null,
    bio: null,
    castleLevel: 1,
    xpMinerLevel: 1,
    gemMinerLevel: 1,
    lastGemCollectionAt: createdAt,
    lastXpCollectionAt: createdAt,
    lastChangelogVersion: null,
    hasCompletedAppTutorial: true,
    superVip: false,
    showStaffBadge: true,
    botBanned: false,
    subscriptionUntil: null,
    chatBanUntil: null,
    chatBanReason: null,
    timeoutUntil: null,
    timeoutReason: null,
    hidesSupport: false,
    agentName: '',
    inviteCode: inviteCode(year.registered),
    referredBy: null,
    claimedReferralSteps: [],
    lastLoginAt: null,
    lastLoginAppVersion: null,
    lastLoginAppSource: null,
    lastSeenAt: null,
    createdAt,
    bot: null,
    ...given,
  };
  return year.rows.keep<Account>('users', account);
}

const newPlayer = (year: Year, account: Account, isBot = false): Player => ({
  account,
  isBot,
  isRegular: !isBot,
  favourite: choose(year, year.games),
  readUntil: year.end - year.random() * 12 * hourMs,
  session: null,
  friends: [],
  asked: new Set(),
  results: [],
  scores: new Map(),
  monthlyPoints: null,
  dailyStarts: null,
});

/** People who never come back share the keys of few devices. */
const deviceKeys = Array.from({ length: 50 }, () => {
  const { crv, kty, x, y } = generateKeyPairSync('ec', { namedCurve: 'P-256' }).publicKey.export({
    format: 'jwk',
  });
  return { kty, crv, x, y };
});

/** The player signs in on a new device. Ended sessions are kept for a month. */
function signIn({ end, random, rows }: Year, player: Player, time: number) {
  const { account, session } = player;
  // A session that ends more than 30 days before the end of the data would be gone by then, so its
  // row is removed. One that ends later stays, marked as moved.
  if (session && time < end - 30 * dayMs) rows.remove(session.position);
  else if (session) rows.replace(session.position, { ...session.record, ended: 'moved', endedAt: iso(time) });
  const record = {
    id: randomBytes(32).toString('hex'),
    parentId: null,
    ended: null,
    createdAt: iso(time),
    userId: account.id,
    kind: 'player',
    publicKey: nth(deviceKeys, Math.floor(random() * deviceKeys.length)),
  };
  player.session = { position: rows.put('sessions', record), record };
}

function takePlace({ random, regulars }: Year, player: Player) {
  if (regulars.length < regularsAtMost) return regulars.push(player);
  // The longer somebody has come, the longer he stays.
  const place = lasting + Math.floor((regularsAtMost - lasting) * Math.sqrt(random()));
  // The root favours high places: a random 0.25 gives 10 + 4990 * 0.5 = 2505, so only a quarter of
  // the draws fall below the middle. Places 0 to 9 are never drawn.
  const former = regulars[place];
  if (former) former.isRegular = false;
  // The newcomer also takes over the hour at which this place visits.
  regulars[place] = player;
}

export function addPlayer(year: Year, time: number, given: object = {}): Player {
  // Read before the account is counted, so it is one less than the account's own number. The
  // remainders below spread the traits: 41 gives a full profile (41 % 3 is 2), no inviter (41 % 10
  // is 1) and castle level 2.
  const index = year.registered;
  const [province, city] = nth(places, index);
  const isFull = index % 3 !== 0;
  const inviter = index % 10 === 4 ? nth(year.regulars, index * 7) : null;
  const account = addAccount(year, time, {
    fullName: `${nth(names, index)} ${nth(families, index >> 2)}`.trim(),
    phone: `+9893${10_000_000 + index}`,
    gem: index % 90,
    gender: isFull ? nth(['male', 'female'], index) : null,
    birthDateShamsi: isFull ? `13${60 + (index % 29)}/05/12` : null,
    bio: isFull ? 'چای، موسیقی، بازی' : null,
    ...(isFull && { province, city }),
    castleLevel: 1 + (index % 4),
    botBanned: index % 500 === 2,
    referredBy: inviter?.account.id ?? null,
    lastLoginAt: iso(time),
    lastLoginAppVersion: '2.0.16',
    lastLoginAppSource: nth(['web', 'direct', 'bazaar', 'myket'], index),
    lastSeenAt: iso(time),
    ...given,
  });
  // Only possible now, because the picture is saved under the id that the account has just got.
  if (index % 30 === 1) account.avatarUrl = year.pictures.save(account.id, 'avatar', time);
  const player = newPlayer(year, account);
  signIn(year, player, time);
  takePlace(year, player);
  return player;
}

export function addBot(year: Year, time: number, index: number): Player {
  const account = addAccount(year, time, {
    fullName: nth(names, index),
    role: 'bot',
    bot: {
      difficulty: nth(['easy', 'medium', 'medium', 'hard'], index),
      excludedGames: [],
      scoreMultiplier: 1,
      realName: nth(names, index),
    },
  });
  // Every bot has a picture, while only one player in thirty has. The caller has to add the bot to
  // the year's list himself.
  account.avatarUrl = year.pictures.save(account.id, 'avatar', time);
  return newPlayer(year, account, true);
}

export const addSupport = (year: Pick<Year, 'registered' | 'rows'>, time: number) =>
  addAccount(year, time, { userId: supportUserId, fullName: 'پشتیبانی نوارو', role: 'admin' });

/** Each place's player comes once in 24 hours, at his usual time. */
export function visit(year: Year, time: number) {
  const { end, random, regulars, rows } = year;
  const player = regulars[year.visits % regularsAtMost];
  // Counted even if the place is still empty. Otherwise the turns would shift and places would
  // lose their usual hour.
  year.visits += 1;
  if (!player) return;
  const { account } = player;
  account.lastLoginAt = iso(time);
  account.lastSeenAt = iso(time + 5 * 60_000);
  if (random() < 0.02) signIn(year, player, time);
  // Older visits leave only the times on the account, without a record of the day.
  if (time < end - keptVisitDays * dayMs) return;
  // Moved to Tehran's time before the date is cut off, so that it names the same day as tehranDay.
  const day = iso(time + tehranOffsetMs).slice(0, 10);
  const again = time + 9 * 60_000;
  const times = [time, time + 5 * 60_000];
  // Start and end of each visit follow each other in the list. A second visit is added only if it
  // begins on the same day, since the record belongs to one day.
  if (random() < 0.5 && tehranDay(again) === tehranDay(time)) times.push(again, again + 12 * 60_000);
  account.lastSeenAt = iso(times.at(-1) ?? time);
  rows.put('visitDays', { id: `${account.id}:${day}`, userId: account.id, times });
}

/** How many were online at the same time. */
export function countOnline({ end, regulars, rows }: Year, time: number) {
  if (time < end - keptVisitDays * dayMs) return;
  // Hours since the epoch in Tehran's time, so each hour has a record of its own.
  const id = String(Math.floor((time + tehranOffsetMs) / hourMs));
  // One in fifty of the regulars: 5,000 give a peak of 100.
  rows.put('onlineHours', { id, peak: Math.round(regulars.length / 50), lastAt: time });
}
