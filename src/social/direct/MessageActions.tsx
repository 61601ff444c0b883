/*
 * Offers the actions for the message selected in the conversation's store. Selecting a message
 * opens the sheet and clearing the selection closes it; an action that does not apply is passed as
 * undefined.
 */
import { useStore } from 'zustand';
import { isPlainTextMessage } from '#core/chatMarkup.ts';
import { MessageActionsSheet } from '../messages/MessageActionsSheet.tsx';
import { type Conversation, canShare, isOwnMessage } from './conversation.ts';
import { deleteSelected, editSelected, shareSelected } from './sendMessages.ts';

export function MessageActions({ conversation }: { conversation: Conversation }) {
  const { asSupport, store } = conversation;
  const message = useStore(store, (state) => state.selected);
  const isDeleting = useStore(store, (state) => state.isDeleting);
  // The null check comes first, so a true isOwn or canEdit also proves that there is a message.
  const isOwn = message !== null && isOwnMessage(conversation, message);
  // As support, only plain text can be edited.
  const canEdit = isOwn && (!asSupport || isPlainTextMessage(message.message));
  return (
    <MessageActionsSheet
      isOpen={message !== null}
      onClose={() => store.setState({ selected: null })}
      isDeleting={isDeleting}
      onShare={
        message && canShare(conversation, message) ? () => shareSelected(conversation, message) : undefined
      }
      onEdit={canEdit ? () => editSelected(conversation, message) : undefined}
      onDelete={isOwn ? () => deleteSelected(conversation, message) : undefined}
    />
  );
}
