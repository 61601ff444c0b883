import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { deleteFriend } from '#core/rest/friends.ts';
import { sessionStore } from '#core/session/store.ts';
import type { FriendRecord } from '#rules/records/social.ts';

const queryKey = ['friends'];

/** The friend disappears at once, and comes back if the server refuses. */
export function useRemoveFriend(token: string) {
  const cache = useQueryClient();
  const { mutate } = useMutation({
    mutationFn: (friend: FriendRecord) => deleteFriend(token, friend.id),
    onMutate: async ({ id }) => {
      await cache.cancelQueries({ queryKey });
      const earlier = cache.getQueryData<FriendRecord[]>(queryKey);
      cache.setQueryData<FriendRecord[]>(queryKey, (friends) =>
        friends?.filter((friend) => friend.id !== id),
      );
      cache.removeQueries({ queryKey: ['direct-chat', id] });
      return earlier;
    },
    onError: (error, _, earlier) => {
      // Another user may have signed in since.
      if (sessionStore.getState().token === token) cache.setQueryData(queryKey, earlier);
      showFailure(error, 'حذف دوست ناموفق بود.');
    },
    onSuccess: () =>
      Promise.all([
        cache.invalidateQueries({ queryKey }),
        cache.invalidateQueries({ queryKey: ['support-contact'] }),
      ]),
  });
  return mutate;
}
