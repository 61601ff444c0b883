import type { AppSource, DevicePublicKeyJwk, ServerSettings } from '#runtime/rules/records/account.ts';
import type { BotDifficulty, UserRole } from '#runtime/rules/records/user.ts';

/** An account. Times are ISO texts, also in the other records of the store. */
export interface User {
  /** UUID. */
  id: string;
  /** Public handle of twelve digits. */
  userId: string;
  /** "+" and digits; null for bots and the support account. */
  phone: string | null;
  role: UserRole;
  fullName: string;
  /** Comma-joined picture addresses, see `files/origin.ts`. */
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
  /** Free bots keep away from this player. */
  botBanned: boolean;
  subscriptionUntil: string | null;
  chatBanUntil: string | null;
  chatBanReason: string | null;
  timeoutUntil: string | null;
  timeoutReason: string | null;
  /** The support account was taken off the friends list. */
  hidesSupport: boolean;
  /** Name under which a staff member answers for support. */
  agentName: string;
  inviteCode: string;
  /** UUID of the player whose invitation code was entered. */
  referredBy: string | null;
  claimedReferralSteps: number[];
  lastLoginAt: string | null;
  lastLoginAppVersion: string | null;
  lastLoginAppSource: AppSource | null;
  lastSeenAt: string | null;
  createdAt: string;
  /** What only bots have. */
  bot: BotTraits | null;
}

export interface BotTraits {
  difficulty: BotDifficulty;
  /** Slugs of games that the bot does not play. */
  excludedGames: string[];
  /** Factor on the points it wins. */
  scoreMultiplier: number;
  realName: string | null;
}

export interface Session {
  /** SHA-256 of the token in hex: the token itself is not kept. */
  id: string;
  userId: string;
  kind: 'player' | 'bot' | 'companion';
  publicKey: DevicePublicKeyJwk;
  /** The staff session behind a bot session, the player session behind a companion; else null. */
  parentId: string | null;
  createdAt: string;
  /** Null while the session is good; "moved" when another device signed in. */
  ended: 'moved' | 'revoked' | null;
}

/** A phone number on its way through sign-in. */
export interface Challenge {
  id: string;
  phone: string;
  codeHash: string;
  createdAt: string;
  expiresAt: string;
  wrongCodes: number;
  /** Set once the code was right and the number is new: SHA-256 of the token that finishes registration. */
  onboardingHash: string | null;
  isUsed: boolean;
}

export interface PushSubscription {
  /** The push service's address for this browser. */
  id: string;
  userId: string;
  /** The session that asked for it: when that has ended, the device may not read along. */
  sessionId: string;
  keys: { p256dh: string; auth: string };
}

/** The key pair that signs push messages; browsers subscribe with its public half. */
export interface PushKeys {
  id: 'vapid';
  publicKey: string;
  privateKey: string;
}

/** Proves this server to phones of the local network. */
export interface Certificate {
  /** The network address that it is for. */
  id: string;
  /** PEM, like `cert`. */
  key: string;
  cert: string;
  expiresAt: string;
}

/** A phone number to which the terminal gave the role "admin"; the running server takes it from here. */
export interface AdminGrant {
  /** The phone number. */
  id: string;
}

export interface Upload {
  /** Folder and file name: random hex and the extension of the file's true type. */
  id: string;
  ownerId: string;
  purpose: 'avatar' | 'chat';
  mime: string;
  createdAt: string;
}

export interface PublicSettings extends Omit<ServerSettings, 'version'> {
  id: 'public';
  /** The client version that staff ask for; null follows the build. */
  version: string | null;
}
