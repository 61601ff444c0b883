/*
 * Shows at most one note, follows the conversation's store, and renders nothing when neither an
 * edit nor a reply is open.
 */
import { useStore } from 'zustand';
import { getMessagePreview } from '#core/chatMarkup.ts';
import { DraftNote } from '../messages/DraftNote.tsx';
import { type Conversation, cancelEdit } from './conversation.ts';

interface ComposerNoteProps {
  conversation: Conversation;
  friendName: string | undefined;
}

/** Says above the composer which message is being edited or answered. */
export function ComposerNote({ conversation, friendName }: ComposerNoteProps) {
  const { edited, reply } = useStore(conversation.store);
  // With both an edit and a reply in the store, only the edit is shown.
  if (edited) {
    return (
      <DraftNote
        title="در حال ویرایش پیام"
        preview={getMessagePreview(edited.message)}
        closeLabel="لغو ویرایش"
        onClose={() => cancelEdit(conversation)}
      />
    );
  }
  // Closing the reply note resets only that field of the store, so a draft already typed stays.
  if (!reply) return null;
  return (
    <DraftNote
      title={`پاسخ به ${reply.isMine ? 'خودت' : (friendName ?? 'پیام')}`}
      preview={reply.preview}
      closeLabel="لغو پاسخ"
      onClose={() => conversation.store.setState({ reply: null })}
    />
  );
}
