import { useStore } from 'zustand';
import { getMessagePreview } from '#core/chatMarkup.ts';
import { type Conversation, cancelEdit } from './conversation.ts';

interface ComposerNoteProps {
  conversation: Conversation;
  friendName: string | undefined;
}

/** Says above the composer which message is being edited or answered. */
export function ComposerNote({ conversation, friendName }: ComposerNoteProps) {
  const { edited, reply } = useStore(conversation.store);
  if (edited) {
    return (
      <Note
        title="در حال ویرایش پیام"
        preview={getMessagePreview(edited.message)}
        closeLabel="لغو ویرایش"
        onClose={() => cancelEdit(conversation)}
      />
    );
  }
  if (!reply) return null;
  return (
    <Note
      title={`پاسخ به ${reply.isMine ? 'خودت' : (friendName ?? 'پیام')}`}
      preview={reply.preview}
      closeLabel="لغو پاسخ"
      onClose={() => conversation.store.setState({ reply: null })}
    />
  );
}

interface NoteProps {
  title: string;
  preview: string;
  closeLabel: string;
  onClose: () => void;
}

const Note = ({ closeLabel, onClose, preview, title }: NoteProps) => (
  <div
    dir="rtl"
    className="mx-2 mt-2 flex items-center gap-2 rounded-2xl border-s-4 border-cyan-glow bg-night/55 py-1.5 ps-3 pe-1 text-white"
  >
    <div className="min-w-0 flex-1 text-sm">
      <p className="truncate font-extrabold text-cyan-100">{title}</p>
      <p dir="auto" className="line-clamp-2 text-right break-words opacity-90">
        {preview}
      </p>
    </div>
    <button
      type="button"
      aria-label={closeLabel}
      className="grid size-11 shrink-0 place-items-center text-2xl font-bold"
      // Keeps the phone's keyboard open.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onClose}
    >
      ×
    </button>
  </div>
);
