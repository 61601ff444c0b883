import type { UserRecord, UserRole } from './user.ts';

/** How other people's accounts are named in lists: enough to draw a row with a picture. */
export interface PersonRecord {
  /** UUID. */
  id: string;
  /** Public handle of twelve digits. */
  userId: string;
  fullName: string | null;
  /** Comma-joined picture addresses, the first one shown. */
  avatarUrl: string | null;
}

export interface OtpChallenge {
  requestId: string;
  /** ISO time. */
  expiresAt: string;
  /** ISO time before which no new code can be asked for. */
  resendAvailableAt: string;
  maskedPhone: string;
}

/** The public half of the device key, exactly these members. */
export interface DevicePublicKeyJwk {
  kty: 'EC';
  crv: 'P-256';
  x: string;
  y: string;
}

export interface SignedInAnswer {
  token: string;
  user: UserRecord;
}

/** The phone was proved, but no account uses it yet. */
export interface PendingRegistration {
  requestId: string;
  onboardingToken: string;
}

export type VerifyOtpAnswer =
  (SignedInAnswer & { needsProfile?: false }) | (PendingRegistration & { needsProfile: true });

export type AppSource = 'web' | 'direct' | 'bazaar' | 'myket';

export interface ProfilePatch {
  fullName?: string;
  /** Persian calendar, "YYYY/MM/DD". */
  birthDateShamsi?: string;
  gender?: 'male' | 'female' | null;
  province?: string;
  city?: string;
  bio?: string;
  /** Comma-joined picture addresses; null takes the picture away. */
  avatarUrl?: string | null;
}

export interface LocationRecord {
  id: number;
  name: string;
}

export interface SwitchedMessage {
  enabled: boolean;
  message: string;
}

export interface ReleaseSettings {
  version: string;
  changelog: string[];
  /** The update may be put off; when false, an older client stays locked out. */
  softUpdateEnabled: boolean;
}

/** What everybody may read, signed in or not. */
export interface ServerSettings extends ReleaseSettings {
  lockdown: SwitchedMessage;
  announcement: SwitchedMessage;
}

export interface GameLevelRecord {
  id: string;
  slug: string;
  name: string;
  /** Points in this game, from which its level follows. */
  score: number;
}

/** What one player may see of another. */
export interface PublicProfile extends PersonRecord {
  age: number | null;
  bio: string | null;
  xp: number;
  castleLevel: number;
  xpMinerLevel: number;
  gemMinerLevel: number;
  role: UserRole;
  hasActiveSubscription: boolean;
  gameLevels: GameLevelRecord[];
  inventory: { id: string; name: string; gameSlug: string; slot: string }[];
}

export interface WebPushSubscriptionRecord {
  endpoint: string;
  keys: { p256dh: string; auth: string };
}
