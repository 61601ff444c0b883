/*
 * Opens the database of a data folder and gives the whole store as one object, with a collection
 * for each kind of record. A collection declares its indexes as functions from a record to its
 * keys, and callers look records up by index name and key, as in `find('user', id)`. Such a
 * function gives one key, a list of keys, or null for a record that does not belong in the index.
 * `diskCollection` also takes a function that gives a number for each record, in most cases a time
 * in milliseconds.
 */
import { join } from 'node:path';
import { uploadsIn } from './files/origin.ts';
import type {
  AdminGrant,
  Certificate,
  Challenge,
  PublicSettings,
  PushKeys,
  PushSubscription,
  Session,
  SmsAccount,
  Upload,
  User,
} from './store/accounts.ts';
import { openDatabase } from './store/database.ts';
import type {
  CastleUpgrade,
  City,
  Game,
  GameScore,
  ItemSelection,
  MonthlyPoints,
  Order,
  OwnedItem,
  PlayerResults,
  ShopOffer,
} from './store/games.ts';
import type { OnlineHour, VisitDay } from './store/presence.ts';
import type {
  AbsenceNotice,
  AiSettings,
  DailyStarts,
  FakeRoomWindow,
  Match,
  MatchPulse,
  PlaySettings,
  ReplacedBotFlow,
  Room,
  StoredBotFlow,
} from './store/rooms.ts';
import {
  type ClosedChat,
  type FriendRequest,
  type Friendship,
  listsOf,
  pairKey,
  type Report,
  type RoomChat,
  requestListsOf,
  type StoredDirectMessage,
  type StoredRoomMessage,
  type Thread,
  unseenBy,
  unseenKey,
} from './store/social.ts';

export const databasePath = (dataFolder: string) => join(dataFolder, 'nuvaro.sqlite');

/**
 * Turns the ISO text into milliseconds since the epoch: "1970-01-01T00:00:01.000Z" gives 1000.
 */
const createdAt = (record: { createdAt: string }) => Date.parse(record.createdAt);

/** All persistent data of the server. A new kind of record is a type in `store/` and a line here. */
export function openStore(path: string) {
  const { change, close, collection, diskCollection, hasForeignWrites } = openDatabase(path);
  return {
    change,
    close,
    hasForeignWrites,
    users: collection<User, 'phone' | 'handle' | 'role' | 'inviteCode' | 'referrer'>('users', {
      phone: (user) => user.phone,
      // The handle is the account's `userId`, while `userId` in sessions, items and the like holds
      // the account's `id`. The two are not interchangeable as keys.
      handle: (user) => user.userId,
      role: (user) => user.role,
      inviteCode: (user) => user.inviteCode,
      // Leads from a player to those who entered his invitation code; null for people who entered
      // none.
      referrer: (user) => user.referredBy,
    }),
    sessions: collection<Session, 'user' | 'parent'>('sessions', {
      user: (session) => session.userId,
      // Leads from a session to the bot or companion sessions that depend on it.
      parent: (session) => session.parentId,
    }),
    challenges: collection<Challenge, 'phone'>('challenges', { phone: (challenge) => challenge.phone }),
    pushSubscriptions: collection<PushSubscription, 'user'>('pushSubscriptions', {
      // Not unique: a user can have a subscription for each of his devices.
      user: (subscription) => subscription.userId,
    }),
    pushKeys: collection<PushKeys>('pushKeys', {}),
    smsAccounts: collection<SmsAccount>('smsAccounts', {}),
    certificates: collection<Certificate>('certificates', {}),
    adminGrants: collection<AdminGrant>('adminGrants', {}),
    uploads: diskCollection<Upload, 'owner'>('uploads', createdAt, { owner: (upload) => upload.ownerId }),
    friendships: collection<Friendship, 'user'>('friendships', { user: (friendship) => friendship.userIds }),
    friendRequests: diskCollection<FriendRequest, 'sender' | 'receiver' | 'pair' | 'list'>(
      'friendRequests',
      createdAt,
      {
        sender: (request) => request.senderId,
        receiver: (request) => request.receiverId,
        // Built by the same `pairKey` as the `pair` of direct messages, so one key serves to look
        // up both.
        pair: (request) => pairKey(request.senderId, request.receiverId),
        list: requestListsOf,
      },
    ),
    /** Written by `social/directMessages.ts`, together with the threads. */
    directMessages: diskCollection<StoredDirectMessage, 'pair' | 'unseen' | 'file'>(
      'directMessages',
      createdAt,
      {
        pair: (message) => pairKey(message.senderId, message.receiverId),
        // A seen message gives null, so the index holds only what the receiver has yet to read,
        // and marking a message as seen takes it out.
        unseen: (message) => (message.isSeen ? null : unseenKey(message.receiverId, message.senderId)),
        // Leads from an upload to the messages whose text names it, such as "[CHAT_IMAGE:...]".
        file: (message) => uploadsIn(message.message),
      },
    ),
    threads: diskCollection<Thread, 'user' | 'unseen' | 'list'>('threads', ({ last }) => createdAt(last), {
      // Both ids are keys, so a thread is found from either side.
      user: (thread) => thread.userIds,
      // Holds the users who have something unread in the thread: with three unread messages for
      // the first and none for the second, it is found under the first only. The support inbox
      // takes its unread threads from here.
      unseen: (thread) => thread.userIds.filter((id) => unseenBy(thread, id) > 0),
      list: listsOf,
    }),
    roomMessages: collection<StoredRoomMessage, 'room' | 'file'>('roomMessages', {
      room: (message) => message.roomId,
      file: (message) => uploadsIn(message.message),
    }),
    roomChats: diskCollection<RoomChat, 'list' | 'file'>(
      'roomChats',
      ({ closed }) => Date.parse(closed?.lastMessageAt ?? '') || 0,
      {
        // An open chat has no `closed`, so its time above is parsed from an empty text; that gives
        // NaN, which `|| 0` turns into 0.
        list: (chat) => (chat.closed ? 'closed' : 'open'),
        // Null while the chat is open; its files are then found through `roomMessages`.
        file: (chat) => chat.closed?.files ?? null,
      },
    ),
    closedChats: diskCollection<ClosedChat>('closedChats', () => 0, {}),
    reports: collection<Report, 'reporter' | 'reported'>('reports', {
      reporter: (report) => report.reporterId,
      reported: (report) => report.reportedId,
    }),
    games: collection<Game, 'slug'>('games', { slug: (game) => game.slug }),
    gameScores: collection<GameScore, 'user'>('gameScores', { user: (score) => score.userId }),
    matchResults: diskCollection<PlayerResults>('matchResults', () => 0, {}),
    monthlyPoints: collection<MonthlyPoints>('monthlyPoints', {}),
    castleUpgrades: collection<CastleUpgrade>('castleUpgrades', {}),
    shopOffers: collection<ShopOffer>('shopOffers', {}),
    ownedItems: collection<OwnedItem, 'user'>('ownedItems', { user: (item) => item.userId }),
    itemSelections: collection<ItemSelection, 'user'>('itemSelections', {
      // Read together with `ownedItems`: whoever deletes an owned item has to delete its selection
      // too, as `takeItem` does.
      user: (selection) => selection.userId,
    }),
    orders: diskCollection<Order, 'user' | 'purchaseToken' | 'list'>(
      'orders',
      ({ paidAt, updatedAt }) => Date.parse(paidAt ?? updatedAt),
      {
        // The time above is that of the payment or, as long as there is none, of the last update.
        user: (order) => order.userId,
        purchaseToken: (order) => order.purchaseToken,
        // A pending order is in both lists. Once its status changes it leaves `open` and stays in
        // `all`.
        list: (order) => (order.status === 'pending' ? ['all', 'open'] : 'all'),
      },
    ),
    cities: collection<City, 'province'>('cities', { province: (city) => String(city.provinceId) }),
    settings: collection<PublicSettings>('settings', {}),
    rooms: collection<Room, 'game' | 'member' | 'window'>('rooms', {
      game: (room) => room.gameId,
      // Gives a key for each member, so a room is found through anyone in it and the index follows
      // when `members` changes.
      member: (room) => room.members.map(({ userId }) => userId),
      // Only rooms with `fake` set have a window; all others stay out of this index.
      window: (room) => room.fake?.windowId ?? null,
    }),
    matches: collection<Match>('matches', {}),
    absenceNotices: collection<AbsenceNotice>('absenceNotices', {}),
    matchPulses: collection<MatchPulse>('matchPulses', {}),
    visitDays: collection<VisitDay, 'user'>('visitDays', { user: (day) => day.userId }),
    onlineHours: collection<OnlineHour>('onlineHours', {}),
    dailyStarts: diskCollection<DailyStarts>('dailyStarts', () => 0, {}),
    playSettings: collection<PlaySettings>('playSettings', {}),
    aiSettings: collection<AiSettings>('aiSettings', {}),
    botFlows: collection<StoredBotFlow>('botFlows', {}),
    replacedBotFlows: collection<ReplacedBotFlow>('replacedBotFlows', {}),
    fakeRoomWindows: collection<FakeRoomWindow>('fakeRoomWindows', {}),
  };
}

/**
 * Derived from the function, so a collection added above is part of the type without a second
 * declaration.
 */
export type Store = ReturnType<typeof openStore>;
