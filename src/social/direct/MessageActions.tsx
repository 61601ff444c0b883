import { useStore } from 'zustand';
import { isPlainTextMessage } from '#core/chatMarkup.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { BottomSheet } from '#ui/dialogs/BottomSheet.tsx';
import { type Conversation, isOwnMessage } from './conversation.ts';
import { deleteSelected, editSelected, shareSelected } from './sendMessages.ts';

/** What can be done with the message that was pressed long. */
export function MessageActions({ conversation }: { conversation: Conversation }) {
  const { asSupport, store } = conversation;
  const message = useStore(store, (state) => state.selected);
  const isDeleting = useStore(store, (state) => state.isDeleting);
  const isOwn = message !== null && isOwnMessage(conversation, message);
  const button = { width: '100%', height: '42px', disabled: isDeleting };
  return (
    <BottomSheet
      isOpen={message !== null}
      onClose={() => store.setState({ selected: null })}
      dismissible={!isDeleting}
      title="پیام"
      layer="topDialog"
    >
      {message && (
        <div className="flex flex-col gap-3 pb-2">
          {!asSupport && (
            <Button3D
              {...button}
              text="اشتراک‌گذاری"
              color="green"
              onClick={() => shareSelected(conversation, message)}
            />
          )}
          {isOwn && (!asSupport || isPlainTextMessage(message.message)) && (
            <Button3D
              {...button}
              text="ویرایش"
              color="blue"
              onClick={() => editSelected(conversation, message)}
            />
          )}
          {isOwn && (
            <Button3D
              {...button}
              text={isDeleting ? 'در حال حذف...' : 'حذف'}
              color="black"
              onClick={() => deleteSelected(conversation, message)}
            />
          )}
        </div>
      )}
    </BottomSheet>
  );
}
