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
  MatchResult,
  MonthlyPoints,
  Order,
  OwnedItem,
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
  pairKey,
  type Report,
  type RoomChat,
  type StoredDirectMessage,
  type StoredRoomMessage,
  unseenKey,
} from './store/social.ts';

export const databasePath = (dataFolder: string) => join(dataFolder, 'nuvaro.sqlite');

/** All persistent data of the server. A new kind of record is a type in `store/` and a line here. */
export function openStore(path: string) {
  const { archive, change, close, collection, hasForeignWrites } = openDatabase(path);
  return {
    change,
    close,
    hasForeignWrites,
    users: collection<User, 'phone' | 'handle' | 'role' | 'inviteCode' | 'referrer'>('users', {
      phone: (user) => user.phone,
      handle: (user) => user.userId,
      role: (user) => user.role,
      inviteCode: (user) => user.inviteCode,
      referrer: (user) => user.referredBy,
    }),
    sessions: collection<Session, 'user' | 'parent'>('sessions', {
      user: (session) => session.userId,
      parent: (session) => session.parentId,
    }),
    challenges: collection<Challenge, 'phone'>('challenges', { phone: (challenge) => challenge.phone }),
    pushSubscriptions: collection<PushSubscription, 'user'>('pushSubscriptions', {
      user: (subscription) => subscription.userId,
    }),
    pushKeys: collection<PushKeys>('pushKeys', {}),
    smsAccounts: collection<SmsAccount>('smsAccounts', {}),
    certificates: collection<Certificate>('certificates', {}),
    adminGrants: collection<AdminGrant>('adminGrants', {}),
    uploads: collection<Upload, 'owner'>('uploads', { owner: (upload) => upload.ownerId }),
    friendships: collection<Friendship, 'user'>('friendships', { user: (friendship) => friendship.userIds }),
    friendRequests: collection<FriendRequest, 'sender' | 'receiver'>('friendRequests', {
      sender: (request) => request.senderId,
      receiver: (request) => request.receiverId,
    }),
    directMessages: collection<StoredDirectMessage, 'pair' | 'unseen' | 'file'>('directMessages', {
      pair: (message) => pairKey(message.senderId, message.receiverId),
      unseen: (message) => (message.isSeen ? null : unseenKey(message.receiverId, message.senderId)),
      file: (message) => uploadsIn(message.message),
    }),
    roomMessages: collection<StoredRoomMessage, 'room' | 'file'>('roomMessages', {
      room: (message) => message.roomId,
      file: (message) => uploadsIn(message.message),
    }),
    roomChats: collection<RoomChat, 'file'>('roomChats', { file: (chat) => chat.closed?.files ?? null }),
    closedChats: archive<ClosedChat>('closedChats'),
    reports: collection<Report, 'reporter' | 'reported'>('reports', {
      reporter: (report) => report.reporterId,
      reported: (report) => report.reportedId,
    }),
    games: collection<Game, 'slug'>('games', { slug: (game) => game.slug }),
    gameScores: collection<GameScore, 'user'>('gameScores', { user: (score) => score.userId }),
    matchResults: collection<MatchResult, 'user'>('matchResults', { user: (result) => result.userId }),
    monthlyPoints: collection<MonthlyPoints>('monthlyPoints', {}),
    castleUpgrades: collection<CastleUpgrade>('castleUpgrades', {}),
    shopOffers: collection<ShopOffer>('shopOffers', {}),
    ownedItems: collection<OwnedItem, 'user'>('ownedItems', { user: (item) => item.userId }),
    itemSelections: collection<ItemSelection, 'user'>('itemSelections', {
      user: (selection) => selection.userId,
    }),
    orders: collection<Order, 'user' | 'purchaseToken' | 'open'>('orders', {
      user: (order) => order.userId,
      purchaseToken: (order) => order.purchaseToken,
      open: (order) => (order.status === 'pending' ? 'open' : null),
    }),
    cities: collection<City, 'province'>('cities', { province: (city) => String(city.provinceId) }),
    settings: collection<PublicSettings>('settings', {}),
    rooms: collection<Room, 'game' | 'member' | 'window'>('rooms', {
      game: (room) => room.gameId,
      member: (room) => room.members.map(({ userId }) => userId),
      window: (room) => room.fake?.windowId ?? null,
    }),
    matches: collection<Match>('matches', {}),
    absenceNotices: collection<AbsenceNotice>('absenceNotices', {}),
    matchPulses: collection<MatchPulse>('matchPulses', {}),
    visitDays: collection<VisitDay, 'user'>('visitDays', { user: (day) => day.userId }),
    onlineHours: collection<OnlineHour>('onlineHours', {}),
    dailyStarts: collection<DailyStarts>('dailyStarts', {}),
    playSettings: collection<PlaySettings>('playSettings', {}),
    aiSettings: collection<AiSettings>('aiSettings', {}),
    botFlows: collection<StoredBotFlow>('botFlows', {}),
    replacedBotFlows: collection<ReplacedBotFlow>('replacedBotFlows', {}),
    fakeRoomWindows: collection<FakeRoomWindow>('fakeRoomWindows', {}),
  };
}

export type Store = ReturnType<typeof openStore>;
