/*
 * Fills a store with invented people, messages, rooms, visits, reports and orders, all derived
 * from running numbers, so that apart from ids and times each run gives much the same crowd.
 * fillCrowd does this once, in a single store change: it creates the people first, and the later
 * steps pick from the returned players by index. openCrowdRooms is separate, for each start of the
 * server, and finds its people and bots in the store. Times are counted back from the context's
 * clock.
 */
import { randomUUID } from 'node:crypto';
import { botDefaults } from '#rules/administrativeDefaults.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import { createUser } from '../players/account.ts';
import { archiveChat } from '../rooms/closedChats.ts';
import { createOrder } from '../shop/payments.ts';
import { putMessages } from '../social/directMessages.ts';
import { supportAccount, welcomeMessage } from '../social/support.ts';
import { beginVisit, endVisit } from '../staff/presenceHistory.ts';
import type { User } from '../store/accounts.ts';
import type { Room } from '../store/rooms.ts';
import { pairKey } from '../store/social.ts';
import type { Store } from '../store.ts';
import {
  crowdPhones,
  families,
  iso,
  names,
  nth,
  places,
  reportReasons,
  supportQuestion,
  texts,
} from './crowdWords.ts';

/**
 * crowd.ts fills the store while it holds fewer users than `players`. The steps below use fixed
 * positions up to player 5999, so a much smaller number would make them wrap round to the same
 * people.
 */
export const crowdSizes = {
  players: 20_000,
  bots: 500,
  friendsOfPlayer: 1000,
  directMessages: 60_000,
  roomMessages: 40_000,
};

const hourMs = 3_600_000;
const dayMs = 24 * hourMs;
const staff = [
  [crowdPhones.admin, 'مدیر', 'admin'],
  [crowdPhones.observer, 'ناظر', 'observer'],
  [crowdPhones.player, 'بازیکن', 'normal'],
] as const;
const boughtProducts = [
  { productKey: 'gems_260', productType: 'gems' },
  { productKey: 'sub_30', productType: 'subscription' },
  { productKey: 'gems_5500', productType: 'gems' },
] as const;

function createPeople({ now, store }: ServerContext) {
  // Pictures come from bots that the store already has. With none there, nth throws at the first
  // player, since index 0 asks for a picture.
  const pictures = store.users.find('role', 'bot').map(({ avatarUrl }) => avatarUrl);
  const traits = (index: number): Partial<User> => {
    const [province, city] = nth(places, index);
    // Every third person has an empty profile: no gender, birth date, bio or place. Spreading
    // `false` below adds no properties.
    const isFull = index % 3 !== 0;
    return {
      avatarUrl: index % 4 === 0 ? nth(pictures, index) : null,
      xp: (index * 37) % 9000,
      gem: (index * 13) % 500,
      castleLevel: 1 + (index % 4),
      gender: isFull ? nth(['male', 'female'], index) : null,
      birthDateShamsi: isFull ? `13${60 + (index % 29)}/05/12` : null,
      bio: isFull ? 'چای، موسیقی، بازی' : null,
      ...(isFull && { province, city }),
      superVip: index % 50 === 1,
      createdAt: iso(now() - (index % 400) * dayMs - index * 1000),
    };
  };
  for (const [phone, fullName, role] of staff) createUser(store, now(), { fullName, phone, role });
  // The phone numbers are 10,000,000 plus the index behind a fixed prefix, so they are unique and
  // differ from those of the staff accounts.
  const players = Array.from({ length: crowdSizes.players }, (_, index) =>
    createUser(store, now(), {
      ...traits(index),
      fullName: `${nth(names, index)} ${nth(families, index >> 2)}`.trim(),
      phone: `+9893${String(10_000_000 + index)}`,
      botBanned: index % 100 === 2,
      lastSeenAt: index % 20 === 0 ? null : iso(now() - index * 60_000),
      lastLoginAt: index % 20 === 0 ? null : iso(now() - index * 90_000),
      lastLoginAppVersion: '2.0.16',
      lastLoginAppSource: nth(['web', 'direct', 'bazaar', 'myket'], index),
    }),
  );
  // Tops up to 500, counting the bots that are there already, and continues their numbering: with
  // 40 present the first new one has index 40.
  for (let index = store.users.count('role', 'bot'); index < crowdSizes.bots; index += 1) {
    createUser(store, now(), {
      ...traits(index),
      fullName: index % 5 === 0 ? `ربات ${1000 + index}` : nth(names, index),
      role: 'bot',
      bot: {
        difficulty: nth(['easy', 'medium', 'hard'], index),
        excludedGames: [],
        scoreMultiplier: nth([1, 1, 1.5, 2], index),
        realName: null,
      },
    });
  }
  return players;
}

function befriend(store: Store, senderId: UserId, receiverId: UserId, createdAt: string) {
  const id = pairKey(senderId, receiverId);
  // The same pair comes here once for each message. Leaving early keeps one accepted request and
  // one friendship for it, with the date of the first call.
  if (store.friendships.get(id)) return;
  store.friendRequests.put({ id: randomUUID(), senderId, receiverId, status: 'accepted', createdAt });
  store.friendships.put({ id, userIds: [senderId, receiverId], createdAt });
}

function writeMessages(context: ServerContext, players: Readonly<User>[]) {
  const { now, store } = context;
  const support = supportAccount(context);
  const start = now() - 20 * dayMs;
  const say = (senderId: UserId, receiverId: UserId, message: string, time: number, isSeen: boolean) =>
    putMessages(store, [
      { id: randomUUID(), senderId, receiverId, message, isSeen, createdAt: iso(time), agentName: null },
    ]);
  for (const [index, { id }] of players.entries()) {
    say(support.id, id, welcomeMessage, start + index, false);
    // Every hundredth player asks support a day after the welcome, and every second question stays
    // unread: player 0's is seen, player 100's is not.
    if (index % 100 === 0)
      say(id, support.id, supportQuestion, start + dayMs + index * 1000, index % 200 === 0);
  }
  // The first pairs write most, as real ones do.
  const pairs = 3000;
  for (let index = 0; index < crowdSizes.directMessages; index += 1) {
    // The square gives early pairs more messages: the first 6,000 of the 60,000 fall to pairs 0 to
    // 29, about 200 each, while the last pair gets about 10. The highest pair is 2999, which takes
    // players 5998 and 5999.
    const pair = Math.floor(pairs * (index / crowdSizes.directMessages) ** 2);
    const both = [nth(players, pair * 2), nth(players, pair * 2 + 1)] as const;
    // One message in three goes from the first to the second of the pair, the other two the
    // opposite way.
    const [one, other] = index % 3 === 0 ? both : [both[1], both[0]];
    befriend(store, one.id, other.id, iso(start));
    // At 20 seconds apart, 60,000 messages span just under 14 days, so from a start 20 days ago
    // they all lie in the past.
    say(one.id, other.id, `${nth(texts, index)} ${index}`, start + index * 20_000, index % 7 !== 0);
  }
  const popular = store.users.first('phone', crowdPhones.player);
  // Ten rounds over players 5000 to 5999, so each friend writes ten messages. Without the player's
  // account the loop does not run at all.
  for (let index = 0; popular && index < crowdSizes.friendsOfPlayer * 10; index += 1) {
    const friend = nth(players, 5000 + (index % crowdSizes.friendsOfPlayer));
    befriend(store, friend.id, popular.id, iso(start + index));
    say(friend.id, popular.id, nth(texts, index), start + index * 1000, index % 5 !== 0);
  }
}

function writeRoomChats({ now, store }: ServerContext, players: Readonly<User>[]) {
  const games = [...store.games.all()];
  const start = now() - 10 * dayMs;
  const rooms = 1500;
  const roomIds = Array.from({ length: rooms }, (_, index) => {
    const owner = nth(players, index);
    const { id: gameId } = nth(games, index);
    return store.roomChats.put({ id: randomUUID(), name: owner.fullName, gameId, maxPlayers: 4 }).id;
  });
  for (let index = 0; index < crowdSizes.roomMessages; index += 1) {
    // Steps of 7 share no factor with 20,000, so 40,000 messages visit each player exactly twice.
    const { fullName, id, userId } = nth(players, index * 7);
    store.roomMessages.put({
      id: randomUUID(),
      roomId: nth(roomIds, Math.floor(rooms * (index / crowdSizes.roomMessages) ** 2)),
      userUuid: id,
      userId,
      name: fullName,
      message: `${nth(texts, index)} ${index}`,
      createdAt: iso(start + index * 10_000),
    });
  }
  // The chats are archived last, once all their messages are in the store.
  for (const id of roomIds) archiveChat(store, id);
}

function recordVisits({ now, store }: ServerContext, people: Readonly<User>[]) {
  for (const [index, { id }] of people.entries()) {
    for (let day = 12; day > 0; day -= 1) {
      // Every fifth visit goes on over midnight, and the first person comes too often for one page.
      const visits = index === 0 && day === 1 ? 70 : 1 + (index % 3);
      // Midnight at UTC+3:30, which is 20:30 UTC. At noon UTC on the 10th, day 1 gives 20:30 UTC
      // on the 9th, and day 2 the same time on the 8th.
      const midnight = now() - (now() % dayMs) - 3.5 * hourMs - (day - 1) * dayMs;
      // Counts down, as the days do, so that a person's visits are recorded from the oldest to the
      // newest.
      for (let visit = visits; visit > 0; visit -= 1) {
        // Spreads the visits over the 14 hours before midnight, each filling half of its share.
        // Two visits run from 14 to 10.5 and from 7 to 3.5 hours before midnight.
        beginVisit(store, id, midnight - (visit * 14 * hourMs) / visits);
        // Only the last visit of a day can be late. Its 8 extra hours end it before 8:00, and the
        // next day's first visit begins at 10:00, so the two never overlap.
        const isLate = visit === 1 && (index + day) % 5 === 0;
        endVisit(store, id, midnight - ((visit - 0.5) * 14 * hourMs) / visits + (isLate ? 8 * hourMs : 0));
      }
    }
  }
  // Hours are numbered on the clock of UTC+3:30, and the number is the record's id. The current
  // hour is left out below, as it is not over.
  const thisHour = Math.floor((now() + 3.5 * hourMs) / hourMs);
  for (let hour = thisHour - 12 * 24; hour < thisHour; hour += 1) {
    // Leaves gaps in the history, hours for which there is no record.
    if (hour % 40 === 0) continue;
    const peak = Math.round(200 + 150 * Math.sin(hour / 4));
    store.onlineHours.put({ id: String(hour), peak, lastAt: hour * hourMs });
  }
}

function reportAndOrder(context: ServerContext, players: Readonly<User>[]) {
  const { now, store } = context;
  for (let index = 0; index < 60; index += 1) {
    // Sixty different reporters, three for each of the first twenty players: reports 0, 1 and 2
    // are all about player 0.
    const [reporter, reported] = [nth(players, 500 + index), nth(players, Math.floor(index / 3))];
    const id = `${reporter.id}:${reported.id}`;
    const createdAt = iso(now() - index * hourMs);
    store.reports.put({
      id,
      reporterId: reporter.id,
      reportedId: reported.id,
      reason: nth(reportReasons, index),
      createdAt,
    });
  }
  for (let index = 0; index < 200; index += 1) {
    // The product changes after every four orders and the status with each one, so each product
    // occurs in all four states.
    const order = createOrder(context, nth(players, index).id, 'web', nth(boughtProducts, index >> 2));
    const status = nth(['paid', 'pending', 'failed', 'expired'] as const, index);
    const updatedAt = iso(now() - index * hourMs);
    // Puts the order back under its own id with an invented state. Only a paid one has a time of
    // payment.
    store.orders.put({ ...order, status, updatedAt, paidAt: status === 'paid' ? updatedAt : null });
  }
}

/** Fills the store of a fresh server. */
export function fillCrowd(context: ServerContext) {
  const { store } = context;
  // One change for everything. The people must come first, because the other steps need their ids.
  store.change(() => {
    store.playSettings.put({
      id: 'play',
      freeDailyGameLimit: 1000,
      bots: { ...botDefaults, autoJoinEnabled: false },
    });
    const players = createPeople(context);
    writeMessages(context, players);
    writeRoomChats(context, players);
    recordVisits(context, players.slice(0, 300));
    reportAndOrder(context, players);
  });
}

/** Waiting rooms with people, with bots, with both and with nobody. They are lost when the server stops. */
export function openCrowdRooms({ now, store }: ServerContext) {
  const games = [...store.games.all()].filter(({ status }) => status === 'active');
  // Needs more than 1,000 ordinary users: with none left after the slice, nth throws.
  const people = store.users.find('role', 'normal').slice(1000);
  const bots = store.users.find('role', 'bot');
  const createdAt = iso(now());
  store.change(() => {
    // Rooms take the four kinds of guests in turn, 30 of each. The room's index also picks the
    // guests, and the second bot comes from 200 places on, so with 500 bots nobody sits in two
    // rooms.
    for (let index = 0; index < 120; index += 1) {
      const guests = [
        [nth(people, index)],
        [nth(bots, index), nth(bots, index + 200)],
        [nth(people, index), nth(bots, index)],
        [],
      ];
      const { id: gameId, slug } = nth(games, index);
      const members = nth(guests, index).map((user, seatIndex) => ({
        id: randomUUID(),
        userId: user.id,
        isBot: user.bot !== null,
        seatIndex,
        isReady: true,
        cancelRequested: false,
        joinedAt: createdAt,
        disconnectedUntil: null,
        leavesAt: null,
      }));
      // An empty room still needs an owner, so it gets a person who is not a member. A room of
      // bots belongs to its first bot.
      const ownerId = members[0]?.userId ?? nth(people, index).id;
      const room: Room = {
        id: randomUUID(),
        gameId,
        slug,
        name: store.users.get(ownerId)?.fullName ?? '',
        ownerId,
        settings: { privateRoom: index % 5 === 0 },
        members,
        kickedIds: [],
        invitedIds: [],
        matchId: null,
        lastFinish: null,
        quietSince: createdAt,
        createdAt: iso(now() - index * 60_000),
      };
      store.rooms.put(room);
    }
  });
}
