import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { deleteFriend } from '#core/rest/friends.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { FriendRecord } from '#rules/records/social.ts';

const queryKey = ['friends'];

interface Removal {
  /** UUID of the friend. */
  id: UserId;
  /** Session that removes him. */
  token: string;
}

/** The friend disappears at once, and comes back if the server refuses. */
export function useRemoveFriend() {
  const cache = useQueryClient();
  const { mutate } = useMutation({
    mutationFn: ({ id, token }: Removal) => deleteFriend(token, id),
    onMutate: async ({ id }) => {
      await cache.cancelQueries({ queryKey });
      const earlier = cache.getQueryData<FriendRecord[]>(queryKey);
      cache.setQueryData<FriendRecord[]>(queryKey, (friends) =>
        friends?.filter((friend) => friend.id !== id),
      );
      cache.removeQueries({ queryKey: ['direct-chat', id] });
      return earlier;
    },
    onError: (error, { token }, earlier) => {
      // Another user may have signed in since.
      if (readSessionToken() === token) cache.setQueryData(queryKey, earlier);
      showFailure(error, 'حذف دوست ناموفق بود.');
    },
    // Also after a failure: the friendship may have ended all the same.
    onSettled: () =>
      Promise.all([
        cache.invalidateQueries({ queryKey }),
        cache.invalidateQueries({ queryKey: ['support-contact'] }),
      ]),
  });
  return ({ id }: FriendRecord) => mutate({ id, token: readSessionToken() });
}
