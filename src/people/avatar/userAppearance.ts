import { useQuery } from '@tanstack/react-query';
import { useStore } from 'zustand';
import { getShopGameItemsInventory } from '#core/rest/shop.ts';
import { getUserProfile } from '#core/rest/users.ts';
import { sessionStore } from '#core/session/store.ts';
import { avatarFrameGameSlug } from '#rules/items.ts';
import { requestUserAppearance, type UserAppearance } from './appearanceBatch.ts';

const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

/** Subscription and selected frame of another user. */
export function useUserAppearance(userId: string | undefined, enabled: boolean): UserAppearance {
  const token = useStore(sessionStore, (state) => state.token);
  // Reads only what an opened profile has left in the cache; an avatar never requests a profile.
  const profile = useQuery({
    queryKey: ['profile', userId ?? ''],
    queryFn: () => getUserProfile(token ?? '', userId ?? ''),
    enabled: false,
  });
  const appearance = useQuery({
    queryKey: ['game-items', 'avatar-appearance', userId],
    queryFn: () => requestUserAppearance(token ?? '', userId ?? ''),
    enabled: enabled && token !== null && uuid.test(userId ?? ''),
    staleTime: 60_000,
  });
  return {
    hasSubscription: profile.data?.hasActiveSubscription ?? appearance.data?.hasSubscription,
    frameSelection: appearance.data?.frameSelection ?? null,
  };
}

export function avatarFrameInventoryKey(userId: string | undefined) {
  return ['game-items', 'inventory', avatarFrameGameSlug, userId] as const;
}

/** The frames that the signed-in user owns. */
export function useAvatarFrameInventory(enabled: boolean) {
  const token = useStore(sessionStore, (state) => state.token);
  const userId = useStore(sessionStore, (state) => state.user?.id);
  return useQuery({
    queryKey: avatarFrameInventoryKey(userId),
    queryFn: () => getShopGameItemsInventory(token ?? '', avatarFrameGameSlug),
    enabled: enabled && token !== null && userId !== undefined,
    staleTime: 60_000,
  });
}
