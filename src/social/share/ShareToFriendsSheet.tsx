/*
 * Lists the user's friends in a dialog and sends the given message to those he taps. The outer
 * component decides when the list starts afresh, by changing its key; the inner one reads the
 * friends through the query cache, leaves out support and the excluded friend, and remembers who
 * has been served. A tap goes through a guard and the mutation to shareMessage, and ends in a mark
 * with a toast or in a failure notice.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getFriends } from '#core/rest/friends.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import { supportUserId } from '#rules/sharedRules.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { DialogNote } from '#ui/dialogs/DialogNote.tsx';
import { FriendRow } from './FriendRow.tsx';
import { shareMessage } from './shareMessage.ts';
import { useSteadyOrder } from './useSteadyOrder.ts';

/**
 * Shared by the mutation and the guard in send. The guard counts running sends by this key in the
 * whole query client, so one begun in an earlier list still blocks the next.
 */
const mutationKey = ['share'];

interface ShareToFriendsSheetProps {
  open: boolean;
  onClose: () => void;
  /** Message body without a reply header. */
  message: string;
  /** UUID of a friend who is not offered. */
  excludeFriendId?: UserId;
}

/** Sends a message to any of the user's friends. */
export function ShareToFriendsSheet({ open, onClose, message, excludeFriendId }: ShareToFriendsSheetProps) {
  /** Counts what has been offered, so that each time the list starts without marks. */
  const [offer, setOffer] = useState({ open, message, count: 0 });
  // Adjusts the state while rendering, so the new key is used at once. From count 0, opening gives
  // 1, closing keeps 1 so that the list is not remounted while the dialog closes, and a new
  // message while open gives 2.
  if (offer.open !== open || offer.message !== message) {
    setOffer({ open, message, count: offer.count + (open ? 1 : 0) });
  }
  return (
    <AppDialog open={open} onClose={onClose} avatarType={7} title="اشتراک‌گذاری">
      <FriendList key={offer.count} message={message} excludeFriendId={excludeFriendId} />
    </AppDialog>
  );
}

function FriendList({
  message,
  excludeFriendId,
}: Pick<ShareToFriendsSheetProps, 'message' | 'excludeFriendId'>) {
  const isSignedIn = useIsSignedIn();
  const [sentIds, setSentIds] = useState<ReadonlySet<UserId>>(new Set());
  const friends = useQuery({
    queryKey: ['friends'],
    queryFn: () => getFriends(readSessionToken()),
    enabled: isSignedIn,
  });
  // Stays undefined until the friends are loaded, which the returns below tell apart from an empty
  // list.
  const offered = useSteadyOrder(
    friends.data?.filter(({ id, userId }) => id !== excludeFriendId && userId !== supportUserId),
  );
  const cache = useQueryClient();
  const sending = useMutation({
    mutationKey,
    mutationFn: (friendId: UserId) => shareMessage(friendId, message),
    onSuccess: (_, friendId) => {
      // React compares state by identity, so a new set is made instead of adding to the old one.
      setSentIds((earlier) => new Set([...earlier, friendId]));
      showToast('پیام اشتراک‌گذاری شد', 'success');
    },
    onError: (error) => showFailure(error, 'اشتراک‌گذاری ناموفق بود'),
  });

  /** One message at a time; a second tap can arrive before the next render. */
  const send = (friendId: UserId) => {
    if (message.trim() && cache.isMutating({ mutationKey }) === 0) sending.mutate(friendId);
  };

  // With friends already in the cache, a failed refetch leaves the list standing.
  if (!offered && friends.error) {
    return (
      <DialogFailure
        text="خطا در بارگذاری دوستان"
        error={friends.error}
        onRetry={() => void friends.refetch()}
      />
    );
  }
  if (!offered) return <DialogNote text="در حال بارگذاری دوستان..." />;
  if (offered.length === 0) return <DialogNote text="دوستی برای اشتراک‌گذاری پیدا نشد." />;
  return (
    <ul className="flex flex-col gap-2">
      {offered.map((friend) => {
        const isSent = sentIds.has(friend.id);
        return (
          <li key={friend.id}>
            <FriendRow
              friend={friend}
              buttonText={isSent ? 'ارسال شد' : 'ارسال'}
              disabled={isSent || (sending.isPending && sending.variables === friend.id)}
              onClick={() => send(friend.id)}
            />
          </li>
        );
      })}
    </ul>
  );
}
