/*
 * Takes the chosen message from the chat's store and offers to share, edit or delete it, while the
 * text to forward lives in local state. Sharing copies the body before it clears the choice, so
 * the second sheet can open as the first one closes. An edit clears the choice at once, a deletion
 * only when the server reports it.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { getMessageBody } from '#rules/chatMarkup.ts';
import type { UserId } from '#rules/records/ids.ts';
import { MessageActionsSheet } from '../messages/MessageActionsSheet.tsx';
import { ShareToFriendsSheet } from '../share/ShareToFriendsSheet.tsx';
import { deleteChosen, type RoomChat, startEdit } from './roomChat.ts';

interface MessageActionsProps {
  chat: RoomChat;
  currentUserId: UserId;
  isBanned: boolean;
}

/** Actions for the chosen message, and the sheet that forwards it. */
export function MessageActions({ chat, currentUserId, isBanned }: MessageActionsProps) {
  const chosen = useStore(chat.store, (state) => state.chosen);
  const isDeleting = useStore(chat.store, (state) => state.isDeleting);
  const [forwarded, setForwarded] = useState('');
  const close = () => chat.store.setState({ chosen: null });
  // With nothing chosen the left side is undefined and matches no user id, so neither edit nor
  // delete is offered.
  const canChange = chosen?.userUuid === currentUserId && !isBanned;

  return (
    <>
      <MessageActionsSheet
        isOpen={chosen !== null}
        onClose={close}
        isDeleting={isDeleting}
        onShare={() => {
          const body = chosen ? getMessageBody(chosen.message).trim() : '';
          // A body of nothing but spaces keeps the actions open, because an empty string means a
          // closed share sheet.
          if (!body) return;
          setForwarded(body);
          close();
        }}
        onEdit={chosen && canChange ? () => startEdit(chat, chosen) : undefined}
        onDelete={canChange ? () => deleteChosen(chat) : undefined}
      />
      <ShareToFriendsSheet open={forwarded !== ''} onClose={() => setForwarded('')} message={forwarded} />
    </>
  );
}
