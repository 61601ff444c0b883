/*
 * Lists the user's online friends and invites them to the room one at a time. The friends come
 * from a query that runs while the dialog is open and the user is signed in. A tap goes through
 * invite to a mutation that first posts the invitation and then sends a chat message. Success
 * marks the friend as invited, which disables his button until he has joined the room and left it
 * again.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getFriends } from '#core/rest/friends.ts';
import { postRoomInvitations } from '#core/rest/rooms.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { encodeRoomInvite, type RoomInvite } from '#rules/chatMarkup.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomPlayer } from '#rules/records/room.ts';
import { supportUserId } from '#rules/sharedRules.ts';
import { FriendRow } from '#social/share/FriendRow.tsx';
import { shareMessage } from '#social/share/shareMessage.ts';
import { useSteadyOrder } from '#social/share/useSteadyOrder.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { DialogNote } from '#ui/dialogs/DialogNote.tsx';

/**
 * Shared by the mutation and the isMutating check; with different keys the check would not find
 * the running request.
 */
const mutationKey = ['invitation'];

interface RoomInviteDialogProps extends RoomInvite {
  open: boolean;
  onClose: () => void;
  players: readonly RoomPlayer[];
}

/** The friends invited so far; one who has left the room can be invited again. */
function useInvitedIds(players: readonly RoomPlayer[]) {
  const [invitedIds, setInvitedIds] = useState<ReadonlySet<UserId>>(new Set());
  // The players of the previous render, kept to find out who has left since.
  const [known, setKnown] = useState(players);
  // Compares the arrays by reference and updates the state during render, so the buttons are right
  // in the same paint as the new players.
  if (known !== players) {
    setKnown(players);
    const present = new Set(players.map(({ userUuid }) => userUuid));
    // Needs the earlier list, because a friend who has not come yet is absent too. If A was in the
    // room, C is only invited and A leaves, left is [A]: A can be invited again and C stays
    // marked.
    const left = known.filter(({ userUuid }) => !present.has(userUuid)).map(({ userUuid }) => userUuid);
    setInvitedIds((earlier) => new Set([...earlier].filter((id) => !left.includes(id))));
  }
  return [invitedIds, setInvitedIds] as const;
}

/** Invites online friends to the room. */
export function RoomInviteDialog({ open, onClose, players, ...room }: RoomInviteDialogProps) {
  const isSignedIn = useIsSignedIn();
  const [invitedIds, setInvitedIds] = useInvitedIds(players);
  const friends = useQuery({
    queryKey: ['friends'],
    // Reads the token when the request starts, so a later refetch uses the token of that moment.
    queryFn: () => getFriends(readSessionToken()),
    enabled: open && isSignedIn,
  });
  // Stays undefined until there are friends to show, which keeps the note about an empty list away
  // during loading and after a failed first load.
  const online = useSteadyOrder(friends.data)?.filter(
    (friend) => friend.isOnline && friend.userId !== supportUserId,
  );
  const cache = useQueryClient();
  const invitation = useMutation({
    mutationKey,
    mutationFn: async (friendId: UserId) => {
      // The invitation allows the friend to enter; the chat message shows it to him.
      await postRoomInvitations(room.roomId, friendId, readSessionToken());
      // If this fails, the whole mutation fails although the invitation was posted. The friend is
      // then not marked, and another tap repeats both steps.
      await shareMessage(friendId, encodeRoomInvite(room));
    },
    onSuccess: (_, friendId) => {
      // Copies the set, since React would not see a change inside the same one.
      setInvitedIds((earlier) => new Set([...earlier, friendId]));
      showToast('دعوت ارسال شد', 'success');
    },
    onError: (error) => showFailure(error, 'ارسال دعوت ناموفق بود'),
  });

  /** One request at a time; a second tap can arrive before the next render. */
  const invite = (friendId: UserId) => {
    // Asks the cache and not invitation.isPending, which still holds the value of the last render.
    if (cache.isMutating({ mutationKey }) === 0) invitation.mutate(friendId);
  };

  return (
    <AppDialog open={open} onClose={onClose} avatarType={7} title="دعوت دوستان">
      {friends.isPending && <DialogNote text="در حال بارگذاری دوستان..." />}
      {friends.error && !friends.data && (
        <DialogFailure
          text="خطا در بارگذاری دوستان"
          error={friends.error}
          onRetry={() => void friends.refetch()}
        />
      )}
      {online?.length === 0 && <DialogNote text="هیچ دوست آنلاینی برای دعوت پیدا نشد." />}
      <ul className="flex flex-col gap-2">
        {online?.map((friend) => {
          const isInvited = invitedIds.has(friend.id);
          // The mutation's variables name the friend being invited, so only his button is
          // disabled. Taps on other friends in the meantime are dropped by invite.
          const isSending = invitation.isPending && invitation.variables === friend.id;
          return (
            <li key={friend.id}>
              <FriendRow
                friend={friend}
                buttonText={isInvited ? 'دعوت شد' : 'دعوت'}
                disabled={isInvited || isSending}
                onClick={() => invite(friend.id)}
              />
            </li>
          );
        })}
      </ul>
    </AppDialog>
  );
}
