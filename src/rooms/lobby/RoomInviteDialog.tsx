import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useStore } from 'zustand';
import { encodeRoomInvite, type RoomInvite } from '#core/chatMarkup.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postChatMessages } from '#core/rest/chat.ts';
import { getFriends } from '#core/rest/friends.ts';
import { postRoomInvitations } from '#core/rest/rooms.ts';
import { sessionStore } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import { supportUserId } from '#runtime/rules/sharedRules.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { CardPanel } from '#ui/panels/CardPanel.tsx';

const mutationKey = ['invitation'];

interface RoomInviteDialogProps extends RoomInvite {
  open: boolean;
  onClose: () => void;
}

/** Invites online friends to the room. */
export function RoomInviteDialog({ open, onClose, ...room }: RoomInviteDialogProps) {
  const token = useStore(sessionStore, (session) => session.token) ?? '';
  const [invitedIds, setInvitedIds] = useState<ReadonlySet<string>>(new Set());
  const friends = useQuery({
    queryKey: ['friends'],
    queryFn: () => getFriends(token),
    enabled: open && token !== '',
  });
  const online = friends.data?.filter((friend) => friend.isOnline && friend.userId !== supportUserId);
  const cache = useQueryClient();
  const invitation = useMutation({
    mutationKey,
    mutationFn: async (friendId: string) => {
      // The invitation allows the friend to enter; the chat message shows it to him.
      await postRoomInvitations(room.roomId, friendId, token);
      await postChatMessages(token, friendId, encodeRoomInvite(room));
    },
    onSuccess: (_, friendId) => {
      setInvitedIds((earlier) => new Set([...earlier, friendId]));
      showToast('دعوت ارسال شد', 'success');
    },
    onError: (error) => showFailure(error, 'ارسال دعوت ناموفق بود'),
  });

  /** One request at a time; a second tap can arrive before the next render. */
  const invite = (friendId: string) => {
    if (cache.isMutating({ mutationKey }) === 0) invitation.mutate(friendId);
  };

  return (
    <AppDialog open={open} onClose={onClose} avatarType={7} title="دعوت دوستان">
      {friends.isPending && <Note text="در حال بارگذاری دوستان..." />}
      {friends.isError && !friends.data && <Note text="خطا در بارگذاری دوستان" />}
      {online?.length === 0 && <Note text="هیچ دوست آنلاینی برای دعوت پیدا نشد." />}
      <ul className="flex flex-col gap-2">
        {online?.map((friend) => {
          const isInvited = invitedIds.has(friend.id);
          const isSending = invitation.isPending && invitation.variables === friend.id;
          return (
            <li key={friend.id}>
              <CardPanel width="100%" height={72}>
                <span className="flex flex-1 items-center gap-2.5 px-2.5">
                  <UserAvatar avatarUrl={friend.avatarUrl} userId={friend.id} alt={friend.userId} />
                  <span className="min-w-0 flex-1">
                    <bdi className="block truncate font-extrabold">{displayNameOf(friend)}</bdi>
                    <span className="block text-xs font-bold text-[#1c6b12]">آنلاین</span>
                  </span>
                  <Button3D
                    text={isInvited ? 'دعوت شد' : 'دعوت'}
                    color="green"
                    width={96}
                    height="40px"
                    textClassName="whitespace-nowrap text-base"
                    disabled={isInvited || isSending}
                    onClick={() => invite(friend.id)}
                  />
                </span>
              </CardPanel>
            </li>
          );
        })}
      </ul>
    </AppDialog>
  );
}

const Note = ({ text }: { text: string }) => (
  <p className="py-10 text-center font-bold text-ink/70">{text}</p>
);
