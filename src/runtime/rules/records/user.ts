export type UserRole = 'admin' | 'observer' | 'bot' | 'normal';

export type BotDifficulty = 'easy' | 'medium' | 'hard';

/** The signed-in user's own record, as GET /auth/me answers it. */
export interface UserRecord {
  /** UUID; rooms call it `userUuid`. */
  id: string;
  /** Public handle of twelve digits. */
  userId: string;
  role: UserRole;
  fullName: string;
  /** Comma-joined picture addresses, the first one shown; null without a picture. */
  avatarUrl: string | null;
  gem: number;
  xp: number;
  /** Whole years, from the birth date; null when that is unknown. */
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
