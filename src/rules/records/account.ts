import type { UserHandle, UserId } from './ids.ts';
import type { UserRecord, UserRole } from './user.ts';

/** The fields of an account that lists need for a row with a picture. */
export interface PersonRecord {
  id: UserId;
  userId: UserHandle;
  fullName: string | null;
  /** Comma-joined picture URLs, the current one first. */
  avatarUrl: string | null;
}

export interface OtpChallenge {
  requestId: string;
  /** ISO time. */
  expiresAt: string;
  /** ISO time from which a new code can be requested. */
  resendAvailableAt: string;
  maskedPhone: string;
}

/** Public key of the device, with exactly these fields. */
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

/** The phone number is verified but has no account yet. */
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
  /** Comma-joined picture URLs; null removes the pictures. */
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
  /** The user can postpone the update; when false, an older client is blocked. */
  softUpdateEnabled: boolean;
}

/** Settings that everybody can read, signed in or not. */
export interface ServerSettings extends ReleaseSettings {
  lockdown: SwitchedMessage;
  announcement: SwitchedMessage;
}

export interface GameLevelRecord {
  id: string;
  slug: string;
  name: string;
  /** Points in this game, which determine its level. */
  score: number;
}

/** The fields of an account that other players can see. */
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
