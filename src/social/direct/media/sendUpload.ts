import { startLongTask } from '#core/appPause.ts';
import { createId } from '#core/messages/createId.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { ApiError, isUnanswered } from '#core/rest/apiError.ts';
import { createMessageId } from '#core/rest/chat.ts';
import type { UploadProgress } from '#core/rest/uploadWithProgress.ts';
import { type ChatReplyTarget, type ChosenFile, type Conversation, scrollToEnd } from '../conversation.ts';
import { sendBody } from '../sendMessages.ts';

interface Upload extends ChosenFile {
  /** Uploads the file and returns the message's body. */
  run: (onProgress: UploadProgress) => Promise<string>;
  failureText: string;
  /** Beginning of the log line about a failure. */
  logLabel: string;
}

/** The message that an upload becomes. */
interface Attachment {
  id: string | undefined;
  reply: ChatReplyTarget | null;
  /** Null until the file is uploaded. */
  body: string | null;
}

export const dropUnsentFile = ({ store }: Conversation, key: string) =>
  store.setState(({ unsentFiles }) => ({ unsentFiles: unsentFiles.filter((file) => file.key !== key) }));

async function attempt(conversation: Conversation, upload: Upload, { body, id, reply }: Attachment) {
  const { store } = conversation;
  const { file, fileName, kind } = upload;
  store.setState({ upload: { kind, file, fileName, progress: 0 } });
  scrollToEnd(conversation, false);

  const showProgress = (percent: number) =>
    store.setState((state) => ({
      upload: state.upload && { ...state.upload, progress: Math.max(state.upload.progress, percent) },
    }));
  let uploaded = body;
  // The message that follows the file needs the server.
  const endLongTask = startLongTask();
  try {
    uploaded ??= await upload.run(showProgress);
    await sendBody(conversation, uploaded, reply, { id });
  } catch (error) {
    console.error(upload.logLabel, error);
    const key = createId();
    const sendAgain = () => {
      const { isSending, upload: other } = store.getState();
      if (isSending || other) return;
      dropUnsentFile(conversation, key);
      void attempt(conversation, upload, { id, reply, body: uploaded });
    };
    store.setState(({ unsentFiles }) => ({
      upload: null,
      unsentFiles: isUnanswered(error)
        ? [...unsentFiles, { kind, file, fileName, key, sendAgain }]
        : unsentFiles,
    }));
    // Sending has shown its own failure.
    if (uploaded === null) showToast(error instanceof ApiError ? error.message : upload.failureText);
  } finally {
    endLongTask();
  }
}

/**
 * Uploads a file behind a placeholder and sends it, as an answer if one was being written. It goes on when the user
 * leaves the conversation. What a lost connection has stopped stays there to be sent again.
 */
export const sendUpload = (conversation: Conversation, upload: Upload) =>
  attempt(conversation, upload, {
    id: createMessageId(),
    reply: conversation.store.getState().reply,
    body: null,
  });
