/*
 * Draws the bar in which a message is typed, edited, recorded or given a file. The draft, the
 * edited message and the upload live in the conversation's store: typing writes there, and the
 * send functions receive the whole conversation instead of the text. Recording has its own store
 * inside a recorder made once per mount. While it records, the recording strip takes the place of
 * the text field, and the send and attach buttons disappear.
 */
import { type KeyboardEvent, useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';
import { chatMessageMaxLength } from '#rules/sharedRules.ts';
import { IconButton3D } from '#ui/buttons/IconButton3D.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { attachFileIconUrl, sendIconUrl } from '../pictures.ts';
import { ChatBar } from './ChatBar.tsx';
import { ComposerNote } from './ComposerNote.tsx';
import { type Conversation, writeDraft } from './conversation.ts';
import { acceptedFiles } from './media/fileKinds.ts';
import { sendFile } from './media/sendFile.ts';
import { submitDraft } from './sendMessages.ts';
import { RecordingStrip, VoiceNoteButton } from './voice/RecordingControls.tsx';
import { createVoiceNoteRecorder } from './voice/recorder.ts';
import { sendVoiceNote } from './voice/sendVoiceNote.ts';

/** Height of the field's text, without its frame. */
const tallestTextPx = 82;

interface ComposerProps {
  conversation: Conversation;
  /** The first messages are still loading. */
  isLoading: boolean;
  friendName: string | undefined;
}

/**
 * Loading wins over uploading, and uploading over editing, so a disabled field tells why it is
 * disabled.
 */
function placeholderOf(isLoading: boolean, isUploading: boolean, isEditing: boolean): string {
  if (isLoading) return 'در حال بارگذاری...';
  if (isUploading) return 'در حال آپلود...';
  return isEditing ? 'متن ویرایش‌شده را بنویس...' : 'پیامت را بنویس...';
}

export function Composer({ conversation, friendName, isLoading }: ComposerProps) {
  const { field, store } = conversation;
  const { draft, edited, isSending, upload } = useStore(store);
  // The initializer runs once per mount, so the callback keeps the conversation of the first
  // render. That holds because the page keeps one conversation object for its whole life.
  const [recorder] = useState(() =>
    createVoiceNoteRecorder((note, seconds) => void sendVoiceNote(conversation, note, seconds)),
  );
  const isRecording = useStore(recorder.store, ({ recording }) => recording !== null);
  // The effect does nothing but return abandon as its cleanup, which React runs when the composer
  // unmounts.
  useEffect(() => recorder.abandon, [recorder]);
  // Disables sending, recording and attaching. The text field checks only loading and upload, so
  // the next text can be typed while a message is being sent.
  const isBusy = isLoading || isSending || upload !== null;

  // biome-ignore lint/correctness/useExhaustiveDependencies: measures the new text.
  useLayoutEffect(() => {
    const area = field.current;
    // The field is not mounted during a recording. With isRecording among the dependencies, it is
    // measured again when it returns.
    if (!area) return;
    // Collapsed first, because scrollHeight is never less than the element's own visible height:
    // without this the field would grow with the text but not shrink after a deletion.
    area.style.height = '0';
    const height = area.scrollHeight;
    // Text of 60 px gives a field of 60 px without a scrollbar; text of 130 px gives 82 px and
    // scrolls.
    area.style.height = `${Math.min(height, tallestTextPx)}px`;
    area.style.overflowY = height > tallestTextPx ? 'auto' : 'hidden';
  }, [draft, field, isRecording]);

  const submit = () => {
    if (!isLoading) void submitDraft(conversation);
  };
  const submitByKey = (event: KeyboardEvent) => {
    // On phones the key begins a new line.
    const hasRealKeyboard = matchMedia('(hover: hover)').matches;
    // While an input method is still composing a word, Enter only confirms that word. Shift with
    // Enter keeps its usual new line.
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing || !hasRealKeyboard) return;
    // Otherwise Enter would also put a line break into the field.
    event.preventDefault();
    submit();
  };

  return (
    <ChatBar
      as="footer"
      className="border-t-2 border-[#7fd0ff] pb-[max(var(--app-safe-area-bottom,0px),env(safe-area-inset-bottom,0px))]"
    >
      <ComposerNote conversation={conversation} friendName={friendName} />
      <form
        dir="ltr"
        className="flex items-end gap-2 p-2"
        onSubmit={(event) => {
          // Stops the browser's own form submission, which would load the page anew.
          event.preventDefault();
          submit();
        }}
      >
        {!isRecording && (
          <IconButton3D
            icon={sendIconUrl}
            iconAlt={edited ? 'ذخیره' : 'ارسال'}
            size={48}
            color="green"
            disabled={isBusy || !draft.trim()}
            // Keeps the phone's keyboard open.
            onMouseDown={(event) => event.preventDefault()}
            onClick={submit}
          />
        )}
        {!edited && <VoiceNoteButton recorder={recorder} disabled={isBusy} />}
        {isRecording ? (
          <RecordingStrip recorder={recorder} />
        ) : (
          <TextField
            multiline
            ref={field}
            rows={1}
            value={draft}
            maxLength={chatMessageMaxLength}
            dir={draft ? 'auto' : 'rtl'}
            aria-label="متن پیام"
            placeholder={placeholderOf(isLoading, upload !== null, edited !== null)}
            disabled={isLoading || upload !== null}
            className="min-w-0 flex-1"
            fieldClassName="min-h-6 leading-6"
            onChange={(event) => writeDraft(conversation, event.target.value)}
            onKeyDown={submitByKey}
          />
        )}
        {!isRecording && !edited && (
          <AttachButton conversation={conversation} disabled={isBusy} isUploading={upload !== null} />
        )}
      </form>
    </ChatBar>
  );
}

interface AttachButtonProps {
  conversation: Conversation;
  disabled: boolean;
  isUploading: boolean;
}

/**
 * The visible button clicks a hidden file input, which opens the browser's file picker.
 */
function AttachButton({ conversation, disabled, isUploading }: AttachButtonProps) {
  const [input, setInput] = useState<HTMLInputElement | null>(null);
  return (
    <span className="relative">
      <input
        ref={setInput}
        type="file"
        accept={acceptedFiles}
        hidden
        onChange={({ target }) => {
          // Taken out before the input is emptied, because that clears its file list too. Without
          // a chosen file nothing is sent.
          const [file] = target.files ?? [];
          // Emptied, so that the same file can be chosen again.
          target.value = '';
          if (file) void sendFile(conversation, file);
        }}
      />
      <IconButton3D
        icon={attachFileIconUrl}
        iconAlt="ارسال فایل"
        size={48}
        color="blue"
        disabled={disabled}
        onClick={() => input?.click()}
      />
      {isUploading && (
        <span className="absolute inset-0 m-auto size-6 animate-spin rounded-full border-3 border-white/40 border-t-white" />
      )}
    </span>
  );
}
