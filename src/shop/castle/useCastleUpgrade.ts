import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { postGamesCastleUpgrade } from '#core/rest/games.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import type { ItemEffect } from '#rules/records/shop.ts';
import { forgetCastleRequirements } from './useCastleRequirements.ts';

export function useCastleUpgrade(
  currentLevel: number,
  onSuccess: (newLevel: number, rewardItems: ItemEffect[]) => void,
) {
  const cache = useQueryClient();
  return useMutation({
    mutationFn: () => postGamesCastleUpgrade(readSessionToken()),
    onSuccess: ({ success, newLevel, rewardItems }) => {
      if (!success) return;
      const { user } = sessionStore.getState();
      if (user) forgetCastleRequirements(user.id, currentLevel);
      onSuccess(newLevel, rewardItems ?? []);
    },
    onError: (error) => {
      showFailure(error, 'ارتقا با خطا مواجه شد');
      // Staff may have changed the requirements meanwhile.
      return cache.invalidateQueries({ queryKey: ['castle-requirements'] });
    },
  });
}
