/*
 * Draws the room chat's input row: talk button, text field, send button and a note above them for
 * a reply or an edit. Text and draft live in the chat's store, so typing writes there and
 * sendDraft works from the chat alone. A new draft moves the focus into the field. Banned users
 * get a notice in place of the field but keep the talk button.
 */
import { type RefObject, useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { getMessagePreview } from '#core/chatMarkup.ts';
import type { UserId } from '#rules/records/ids.ts';
import { chatBanMessage, chatMessageMaxLength } from '#rules/sharedRules.ts';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { LockIcon } from '#ui/settings/LockIcon.tsx';
import { DraftNote } from '../messages/DraftNote.tsx';
import { sendIconUrl } from '../pictures.ts';
import { getAuthorName } from './authors.ts';
import { cancelDraft, type RoomChat, sendDraft } from './roomChat.ts';
import { TalkButton } from './TalkButton.tsx';

/**
 * Placeholder of the field except while a message is being edited.
 */
export const emptyFieldText = 'یه چیزی بنویس...';

interface ComposerProps {
  chat: RoomChat;
  currentUserId: UserId;
  isBanned: boolean;
  talkButton: Parameters<typeof TalkButton>[0];
  /**
   * Owned by the caller, which can therefore focus the field as well.
   */
  field: RefObject<HTMLInputElement | null>;
  /** A new message was sent, not an edited one. */
  onSent?: () => void;
}

export function BanNotice() {
  return (
    <p role="status" className="room-chat-ban">
      <LockIcon />
      {chatBanMessage}
    </p>
  );
}

export function Composer({ chat, currentUserId, isBanned, talkButton, field, onSent }: ComposerProps) {
  const text = useStore(chat.store, (state) => state.text);
  const draft = useStore(chat.store, (state) => state.draft);
  const isEditing = draft?.kind === 'edit';
  // Starts with the draft present at mounting, so a draft that was already there does not pull the
  // focus.
  const drafted = useRef(draft);
  useEffect(() => {
    // Cancelling sets no focus, because the draft is then null; switching straight from one draft
    // to another does.
    const isNew = draft !== null && draft !== drafted.current;
    drafted.current = draft;
    if (!isNew) return;
    // The closing action sheet gives the focus back first.
    const frame = requestAnimationFrame(() => field.current?.focus());
    // Drops the pending focus if the draft changes again or the composer goes away before the next
    // frame.
    return () => cancelAnimationFrame(frame);
  }, [draft, field]);

  // Returns only after the hooks above, whose order must not depend on the ban.
  if (isBanned) {
    return (
      <div className="room-chat-composer">
        <TalkButton {...talkButton} />
        <BanNotice />
      </div>
    );
  }

  const send = () => {
    // Any other result, such as that of an edit, does not count as a newly sent message.
    if (sendDraft(chat) === 'message') onSent?.();
  };
  return (
    <form
      className="flex flex-col gap-2"
      onSubmit={(event) => {
        // Submitting, for instance with Enter, would otherwise reload the page.
        event.preventDefault();
        send();
      }}
    >
      {draft && (
        <DraftNote
          title={isEditing ? 'در حال ویرایش پیام' : `پاسخ به ${describeAuthor(draft.message, currentUserId)}`}
          preview={getMessagePreview(draft.message.message)}
          closeLabel={isEditing ? 'لغو ویرایش' : 'لغو پاسخ'}
          onClose={() => cancelDraft(chat)}
        />
      )}
      <div className="room-chat-composer">
        {!isEditing && <TalkButton {...talkButton} />}
        <TextField
          ref={field}
          value={text}
          onChange={(event) => chat.store.setState({ text: event.target.value })}
          maxLength={chatMessageMaxLength}
          aria-label="پیام"
          placeholder={isEditing ? 'متن ویرایش‌شده را بنویس...' : emptyFieldText}
          dir={text ? 'auto' : 'rtl'}
          autoComplete="off"
          enterKeyHint="send"
          tone="dark"
          className="min-w-0 flex-1"
        />
        <IconButton3D
          icon={sendIconUrl}
          iconAlt={isEditing ? 'ذخیره' : 'ارسال'}
          size={48}
          color="green"
          disabled={!text.trim()}
          // Keeps the focus in the field, and with it the on-screen keyboard.
          onMouseDown={(event) => event.preventDefault()}
          onClick={send}
        />
      </div>
    </form>
  );
}

/**
 * Names the author in the reply title: the user's own messages read as "yourself", and a missing
 * name falls back to the word for "message". Being a const below Composer is fine, as it is first
 * called during rendering, after the module has loaded.
 */
const describeAuthor = (message: Parameters<typeof getAuthorName>[0], currentUserId: UserId) =>
  message.userUuid === currentUserId ? 'خودت' : getAuthorName(message) || 'پیام';
