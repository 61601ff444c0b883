import type { BotFlow } from '#rules/records/botFlow.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { FinishedMatchPlayer, GameFinishedMessage, GameState } from '#rules/records/match.ts';
import type { RoomSettings } from '#rules/records/room.ts';
import type { AiChatSettings } from '#rules/records/staffContent.ts';
import type { BotSettings } from '#rules/records/staffPeople.ts';

export interface RoomMember {
  id: string;
  userId: UserId;
  isBot: boolean;
  seatIndex: number;
  isReady: boolean;
  cancelRequested: boolean;
  joinedAt: string;
  /** When he last came back after a disconnect, an ISO text; missing until then. */
  returnedAt?: string;
  /** End of a disconnected member's grace period, an ISO text; null while connected. */
  disconnectedUntil: string | null;
  /** When a bot leaves the room after a match; null while it stays. */
  leavesAt: string | null;
}

/** A window of the day, in Tehran, in which bots keep rooms of a game open. */
export interface FakeRoomWindow {
  id: string;
  gameId: string;
  /** "HH:MM"; equal times mean the whole day. */
  startTime: string;
  endTime: string;
  maxRooms: number;
  roomLifetimeMinutes: number;
  enabled: boolean;
}

/** A room is deleted when its last person leaves. */
export interface Room {
  id: string;
  gameId: string;
  slug: string;
  name: string;
  ownerId: UserId;
  settings: RoomSettings;
  /** In the order in which they joined. */
  members: RoomMember[];
  kickedIds: UserId[];
  invitedIds: UserId[];
  /** Seats that bots leave free for some time: for friends invited just now, and of bots that the owner has removed. */
  keptSeats?: { userId: UserId; until: string }[];
  /** The running match; null while the room waits. */
  matchId: string | null;
  /** Id of the request that opened the room. */
  requestId?: string;
  /** Id of the request that started the latest match. */
  startId?: string;
  /** The latest result, to be sent again to members whose connection was dead at the time. */
  lastFinish: {
    message: GameFinishedMessage;
    at: string;
    unseenBy: UserId[];
    /** The match's `actionIds`; missing in rooms that were stored without them. */
    actionIds?: string[];
  } | null;
  /** When somebody last joined, left or was invited; bots join only some time later. */
  quietSince: string;
  createdAt: string;
  /** Only in rooms that bots have opened; the first person who enters makes it a normal room. */
  fake?: {
    windowId: string;
    /** Number of bots that the room waits for. */
    size: number;
  };
}

export interface MatchPlayer extends FinishedMatchPlayer {
  isBot: boolean;
  /** Left the match for good, by choice or after the grace period. */
  hasLeft: boolean;
  /** Was out of the game already when he left, so he keeps the points of his place. */
  wasOut?: boolean;
}

/** A running match. */
export interface Match {
  id: string;
  roomId: string;
  gameId: string;
  slug: string;
  /** Starts at 1 and grows by one with each change of `state`. */
  version: number;
  /** State of the game's module; players receive their view of it. */
  state: GameState;
  /** The players at the start, in seat order. */
  players: MatchPlayer[];
  /** Ids of the latest accepted actions, to ignore repeated ones. */
  actionIds: string[];
  /** Loading gate; null once play has begun. */
  gate: { readyIds: UserId[]; deadlineAt: number } | null;
  /** When the players were sent into the match, milliseconds since the epoch. */
  startedAt: number;
  /** Time limit, milliseconds since the epoch; null without one, and while players load. */
  endsAt: number | null;
  /** When `state` last changed, milliseconds since the epoch. */
  changedAt: number;
}

/** What a player is told when he comes back after losing a match by his absence. */
export interface AbsenceNotice {
  id: UserId;
  message: string;
}

/** When the server last ran with a match in progress, milliseconds since the epoch. */
export interface MatchPulse {
  id: 'latest';
  at: number;
}

/** Number of matches that a player without a subscription has started on one day. */
export interface DailyStarts {
  id: UserId;
  /** Days since the epoch, in Tehran's time. */
  day: number;
  count: number;
}

/** How bots chat, with the gateway's key in the clear. */
export interface AiSettings extends AiChatSettings {
  id: 'ai';
}

/** The graph by which bots behave in rooms; missing until staff save one. */
export interface StoredBotFlow {
  id: 'current';
  flow: BotFlow;
}

export interface ReplacedBotFlow {
  id: string;
  flow: BotFlow;
  replacedAt: string;
  /** UUID of the staff member who saved the next one. */
  replacedBy: UserId;
}

export interface PlaySettings {
  id: 'play';
  freeDailyGameLimit: number;
  bots: BotSettings;
}
