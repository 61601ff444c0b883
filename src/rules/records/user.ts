import type { UserHandle, UserId } from './ids.ts';

export type UserRole = 'admin' | 'observer' | 'bot' | 'normal';

export type BotDifficulty = 'easy' | 'medium' | 'hard';

/** The signed-in user's own record, as returned by GET /auth/me. */
export interface UserRecord {
  /** UUID; called `userUuid` in rooms. */
  id: UserId;
  userId: UserHandle;
  role: UserRole;
  fullName: string;
  /** Comma-joined picture URLs, the current one first; null without a picture. */
  avatarUrl: string | null;
  gem: number;
  xp: number;
  /** In years, from the birth date; null without one. */
  age: number | null;
  /** Persian calendar, "YYYY/MM/DD". */
  birthDateShamsi: string | null;
  province: string | null;
  city: string | null;
  gender: 'male' | 'female' | null;
  bio: string | null;
  castleLevel: number;
  xpMinerLevel: number;
  gemMinerLevel: number;
  lastGemCollectionAt: string | null;
  lastXpCollectionAt: string | null;
  lastChangelogVersion: string | null;
  hasCompletedAppTutorial: boolean;
  superVip: boolean;
  showStaffBadge: boolean;
  botDifficulty: BotDifficulty | null;
  botExcludedGames: string[];
  chatBanUntil: string | null;
  timeoutUntil: string | null;
  timeoutReason: string | null;
}
