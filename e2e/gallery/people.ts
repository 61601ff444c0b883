/*
 * Supplies invented people and the data about them that gallery widgets would otherwise request.
 * enterGallery signs the viewer in and writes profiles, friends, shop items and frames into the
 * query cache under the keys by which they are looked up. The data is fixed, so a scene starts
 * from the same content on each load.
 */
import type { QueryClient } from '@tanstack/react-query';
import { sessionStore } from '#core/session/store.ts';
import { avatarFrameGameSlug, catalogueItems } from '#rules/items.ts';
import type { PublicProfile } from '#rules/records/account.ts';
import type { UserRecord } from '#rules/records/user.ts';

export const viewer: UserRecord = {
  id: '11111111-1111-4111-8111-111111111111',
  userId: '100200300400',
  role: 'normal',
  fullName: 'سارا محمدی',
  avatarUrl: null,
  gem: 1250,
  xp: 620,
  age: 24,
  birthDateShamsi: null,
  province: null,
  city: null,
  gender: null,
  bio: 'عاشق شطرنج و حکم',
  castleLevel: 4,
  xpMinerLevel: 1,
  gemMinerLevel: 1,
  lastGemCollectionAt: null,
  lastXpCollectionAt: null,
  lastChangelogVersion: null,
  hasCompletedAppTutorial: true,
  superVip: false,
  showStaffBadge: false,
  botDifficulty: null,
  botExcludedGames: [],
  chatBanUntil: null,
  timeoutUntil: null,
  timeoutReason: null,
};

/**
 * The scores grow with the square of the position: 90, 360, 810, 1440 and 2250. The inventory
 * holds every fourth item of the catalogue, beginning with the first.
 */
export const friend: PublicProfile = {
  id: '22222222-2222-4222-8222-222222222222',
  userId: '987654321012',
  fullName: 'امیرحسین کریمی‌زاده',
  avatarUrl: null,
  age: 31,
  bio: 'هر شب ساعت نُه پای میز حکم هستم، بیا یه دست بزنیم!',
  xp: 4200,
  castleLevel: 2,
  xpMinerLevel: 1,
  gemMinerLevel: 1,
  role: 'normal',
  hasActiveSubscription: true,
  gameLevels: ['chess', 'hokm_pasoor', 'ludo', 'football', 'hot_potato'].map((slug, index) => ({
    id: slug,
    slug,
    name: ['شطرنج', 'حکم پاسور', 'منچ', 'فوتبال', 'پرتاب بمب'][index] ?? slug,
    score: 90 * (index + 1) ** 2,
  })),
  inventory: catalogueItems.filter((_, index) => index % 4 === 0),
};

/**
 * The ids differ only in their last digit, 0 to 3, which is the index of the frame.
 */
export const frameWearers = ['default', 'premium', 'avatar_frame_ice', 'avatar_frame_lava'].map(
  (frame, index) => ({ frame, id: `33333333-3333-4333-8333-33333333333${index}` }),
);

/** Signs in and fills the query cache without a server. */
export function enterGallery(cache: QueryClient) {
  sessionStore.setState({ status: 'authenticated', token: 'gallery', user: viewer });
  // Seeded data never becomes stale, so mounting a widget does not request it again; a query
  // without seeded data fails after one attempt.
  cache.setDefaultOptions({ queries: { staleTime: Number.POSITIVE_INFINITY, retry: false } });
  for (const key of [friend.id, friend.userId]) cache.setQueryData(['profile', key], friend);
  // The viewer's fields win; what a user record lacks, such as game levels and inventory, comes
  // from the friend.
  cache.setQueryData(['profile', viewer.id], { ...friend, ...viewer });
  cache.setQueryData(['friends'], [{ ...friend, unreadCount: 3 }]);
  cache.setQueryData(['notifications'], []);
  cache.setQueryData(['reports', 'mine'], { reportedUserIds: [] });
  cache.setQueryData(['subscription', 'me'], { active: true, expiresAt: '2099-01-01T00:00:00Z' });
  cache.setQueryData(['game-items', 'inventory', avatarFrameGameSlug, viewer.id], {
    items: [],
    selections: {},
  });
  cache.setQueryData(
    ['game-items', 'shop'],
    catalogueItems.map((item, index) => ({ ...item, owned: index % 3 === 0 })),
  );
  // The friend wears the premium frame too, and only that frame counts as a subscription.
  for (const { frame, id } of [...frameWearers, { frame: 'premium', id: friend.id }]) {
    const appearance = { hasSubscription: frame === 'premium', frameSelection: frame };
    cache.setQueryData(['game-items', 'avatar-appearance', id], appearance);
  }
}
