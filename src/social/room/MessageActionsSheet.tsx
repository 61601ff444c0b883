/*
 * Shows the actions for the store's chosen message and passes its text to the share sheet through
 * local state. The store decides whether the actions are open; a non-empty forwarded text decides
 * the same for the share sheet. While a deletion waits for its answer, the buttons are disabled
 * and the sheet cannot be dismissed, so the choice stays until the room's listeners reset it.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { getMessageBody } from '#core/chatMarkup.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { BottomSheet } from '#ui/dialogs/BottomSheet.tsx';
import { ShareToFriendsSheet } from '../share/ShareToFriendsSheet.tsx';
import { deleteChosen, type RoomChat, startEdit } from './roomChat.ts';

interface MessageActionsSheetProps {
  chat: RoomChat;
  currentUserId: string;
  isBanned: boolean;
}

/** Actions for the message that was pressed long, and the sheet that forwards it. */
export function MessageActionsSheet({ chat, currentUserId, isBanned }: MessageActionsSheetProps) {
  const chosen = useStore(chat.store, (state) => state.chosen);
  const isDeleting = useStore(chat.store, (state) => state.isDeleting);
  const [forwarded, setForwarded] = useState('');
  // Clears the choice alone; `isDeleting` is left to the listeners in roomChat.ts.
  const close = () => chat.store.setState({ chosen: null });
  // Compares `userUuid`, not the `userId` that a message carries too. Without a choice it is
  // false.
  const isOwn = chosen?.userUuid === currentUserId;

  return (
    <>
      <BottomSheet isOpen={chosen !== null} onClose={close} dismissible={!isDeleting} title="پیام">
        <div className="grid gap-3 p-1 pb-4">
          <Button3D
            text="اشتراک‌گذاری"
            color="blue"
            width="100%"
            disabled={isDeleting}
            onClick={() => {
              const body = chosen ? getMessageBody(chosen.message).trim() : '';
              if (!body) return;
              // Must be stored apart from the choice, which the next step sets to null.
              setForwarded(body);
              close();
            }}
          />
          {isOwn && !isBanned && (
            <>
              <Button3D
                text="ویرایش"
                color="yellow"
                width="100%"
                disabled={isDeleting}
                onClick={() => chosen && startEdit(chat, chosen)}
              />
              <Button3D
                text={isDeleting ? 'در حال حذف...' : 'حذف'}
                color="red"
                width="100%"
                disabled={isDeleting}
                onClick={() => deleteChosen(chat)}
              />
            </>
          )}
        </div>
      </BottomSheet>
      <ShareToFriendsSheet open={forwarded !== ''} onClose={() => setForwarded('')} message={forwarded} />
    </>
  );
}
