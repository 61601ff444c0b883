import { useStore } from 'zustand';
import { isPlainTextMessage } from '#core/chatMarkup.ts';
import { getMessageBody, parseItemGift } from '#rules/chatMarkup.ts';
import { MessageActionsSheet } from '../messages/MessageActionsSheet.tsx';
import { type Conversation, isOwnMessage } from './conversation.ts';
import { deleteSelected, editSelected, shareSelected } from './sendMessages.ts';

export function MessageActions({ conversation }: { conversation: Conversation }) {
  const { asSupport, store } = conversation;
  const message = useStore(store, (state) => state.selected);
  const isDeleting = useStore(store, (state) => state.isDeleting);
  const isOwn = message !== null && isOwnMessage(conversation, message);
  const canEdit = isOwn && (!asSupport || isPlainTextMessage(message.message));
  // The server refuses gifts that were not bought.
  const canShare = message !== null && !asSupport && !parseItemGift(getMessageBody(message.message));
  return (
    <MessageActionsSheet
      isOpen={message !== null}
      onClose={() => store.setState({ selected: null })}
      isDeleting={isDeleting}
      onShare={canShare ? () => shareSelected(conversation, message) : undefined}
      onEdit={canEdit ? () => editSelected(conversation, message) : undefined}
      onDelete={isOwn ? () => deleteSelected(conversation, message) : undefined}
    />
  );
}
