import type { AppSource, DevicePublicKeyJwk, ServerSettings } from '#rules/records/account.ts';
import type { UserHandle, UserId } from '#rules/records/ids.ts';
import type { BotDifficulty, UserRole } from '#rules/records/user.ts';

/** An account. Times are ISO texts, also in the other records of the store. */
export interface User {
  id: UserId;
  userId: UserHandle;
  /** "+" and digits; null for bots and the support account. */
  phone: string | null;
  role: UserRole;
  fullName: string;
  /** Comma-joined URLs of the pictures; see `files/origin.ts`. */
  avatarUrl: string | null;
  gem: number;
  xp: number;
  /** Persian calendar, "YYYY/MM/DD". */
  birthDateShamsi: string | null;
  gender: 'male' | 'female' | null;
  province: string | null;
  city: string | null;
  bio: string | null;
  castleLevel: number;
  xpMinerLevel: number;
  gemMinerLevel: number;
  lastGemCollectionAt: string;
  lastXpCollectionAt: string;
  lastChangelogVersion: string | null;
  hasCompletedAppTutorial: boolean;
  superVip: boolean;
  showStaffBadge: boolean;
  /** Bots do not join this player's rooms and do not answer him. */
  botBanned: boolean;
  subscriptionUntil: string | null;
  chatBanUntil: string | null;
  chatBanReason: string | null;
  timeoutUntil: string | null;
  timeoutReason: string | null;
  /** The user has removed the support account from his friends list. */
  hidesSupport: boolean;
  /** Name under which a staff member answers for support. */
  agentName: string;
  inviteCode: string;
  /** UUID of the player whose invitation code was entered. */
  referredBy: UserId | null;
  claimedReferralSteps: number[];
  lastLoginAt: string | null;
  lastLoginAppVersion: string | null;
  lastLoginAppSource: AppSource | null;
  lastSeenAt: string | null;
  createdAt: string;
  /** Null for people. */
  bot: BotTraits | null;
}

export interface BotTraits {
  difficulty: BotDifficulty;
  /** Slugs of games that the bot does not play. */
  excludedGames: string[];
  /** Factor on the points that the bot wins. */
  scoreMultiplier: number;
  realName: string | null;
}

export interface Session {
  /** SHA-256 of the token in hex: the token itself is not kept. */
  id: string;
  userId: UserId;
  kind: 'player' | 'bot' | 'companion';
  publicKey: DevicePublicKeyJwk;
  /** Id of the staff session behind a bot session, or of the player session behind a companion; else null. */
  parentId: string | null;
  createdAt: string;
  /** Null while the session is valid; "moved" when another device signed in. */
  ended: 'moved' | 'revoked' | null;
  /** Missing for sessions that ended before this was kept. */
  endedAt?: string;
}

/** A one-time code that was sent to a phone number, and the registration that follows it. */
export interface Challenge {
  id: string;
  phone: string;
  codeHash: string;
  createdAt: string;
  expiresAt: string;
  wrongCodes: number;
  /** Set once the code was right and the number has no account: SHA-256 of the token that finishes the registration. */
  onboardingHash: string | null;
  isUsed: boolean;
  /** Random id under which the phone asked for the code; null when it named none. */
  attemptId: string | null;
  /** Key of the device that entered the code. */
  publicKey: DevicePublicKeyJwk | null;
  /** When that device sent its latest step, on its own clock, milliseconds since the epoch. */
  sentAt: number | null;
  /** Id of the session that the code or the registration has opened. */
  sessionId: string | null;
}

export interface PushSubscription {
  /** The subscription's endpoint URL at the push service. */
  id: string;
  userId: UserId;
  /** The session that subscribed: once it has ended, the device gets no more messages. */
  sessionId: string;
  keys: { p256dh: string; auth: string };
}

/** Key pair that signs push messages; browsers subscribe with its public key. */
export interface PushKeys {
  id: 'vapid';
  publicKey: string;
  privateKey: string;
}

/** Account of the text message provider's stand-in. */
export interface SmsAccount {
  id: 'test';
  balanceRials: number;
}

/** Self-signed TLS certificate for phones of the local network. */
export interface Certificate {
  /** The IP address that it was made for. */
  id: string;
  /** PEM, like `cert`. */
  key: string;
  cert: string;
  expiresAt: string;
}

/** A phone number that `npm run make-admin` has named; the running server grants the role. */
export interface AdminGrant {
  /** The phone number. */
  id: string;
}

export interface Upload {
  /** Folder and file name: random hex and the extension of the detected type. */
  id: string;
  ownerId: UserId;
  purpose: 'avatar' | 'chat';
  mime: string;
  createdAt: string;
}

export interface PublicSettings extends Omit<ServerSettings, 'version'> {
  id: 'public';
  /** The client version that staff require; null for that of the build. */
  version: string | null;
}
