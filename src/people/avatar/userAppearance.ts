/*
 * Provides the data behind avatar frames through cached queries: one hook for other users, one for
 * the signed-in user's inventory. Other users' data go through the batching request, so many
 * avatars mounting together cause few calls. Both queries wait for a signed-in session.
 */
import { useQuery } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { getShopGameItemsInventory } from '#core/rest/shop.ts';
import { getUserProfile } from '#core/rest/users.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { avatarFrameGameSlug } from '#rules/items.ts';
import type { UserId, UserReference } from '#rules/records/ids.ts';
import { requestUserAppearance, type UserAppearance } from './appearanceBatch.ts';

const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;
/**
 * References of another form are never sent to the appearance request.
 */
const isUserId = (user: UserReference): user is UserId => uuid.test(user);

/** Subscription and selected frame of another user. */
export function useUserAppearance(userId: UserReference | undefined, enabled: boolean): UserAppearance {
  const isSignedIn = useIsSignedIn();
  const id = userId && isUserId(userId) ? userId : null;
  // Reads only what an opened profile has left in the cache; an avatar never requests a profile.
  const profile = useQuery({
    queryKey: ['profile', userId ?? ''],
    queryFn: () => getUserProfile(readSessionToken(), userId ?? ''),
    enabled: false,
  });
  // Avatars of the same user share this cache entry, and for a minute new ones reuse it without a
  // request.
  const appearance = useQuery({
    queryKey: ['game-items', 'avatar-appearance', userId],
    // The fallback only satisfies the type, since the query is disabled while the id is null.
    queryFn: () => requestUserAppearance(readSessionToken(), id ?? ''),
    enabled: enabled && isSignedIn && id !== null,
    staleTime: 60_000,
  });
  // A cached profile decides the subscription first. The value stays undefined while neither
  // source knows it, which callers can tell from false.
  return {
    hasSubscription: profile.data?.hasActiveSubscription ?? appearance.data?.hasSubscription,
    frameSelection: appearance.data?.frameSelection ?? null,
  };
}

/**
 * The user id is part of the key, so accounts that sign in one after another do not see each
 * other's inventory.
 */
export function avatarFrameInventoryKey(userId: UserId | undefined) {
  return ['game-items', 'inventory', avatarFrameGameSlug, userId] as const;
}

/** The frames that the signed-in user owns. */
export function useAvatarFrameInventory(enabled: boolean) {
  const isSignedIn = useIsSignedIn();
  const userId = useStore(sessionStore, (state) => state.user?.id);
  return useQuery({
    queryKey: avatarFrameInventoryKey(userId),
    queryFn: () => getShopGameItemsInventory(readSessionToken(), avatarFrameGameSlug),
    enabled: enabled && isSignedIn && userId !== undefined,
    staleTime: 60_000,
  });
}
