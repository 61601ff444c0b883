import { startLongTask } from '#core/appPause.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { ApiError } from '#core/rest/apiError.ts';
import type { UploadProgress } from '#core/rest/uploadWithProgress.ts';
import { type Conversation, type PendingChatUpload, scrollToEnd } from '../conversation.ts';
import { sendBody } from '../sendMessages.ts';

interface Upload extends Pick<PendingChatUpload, 'kind' | 'fileName'> {
  file: Blob;
  /** Uploads the file and returns the message's body. */
  run: (onProgress: UploadProgress) => Promise<string>;
  failureText: string;
  /** Beginning of the log line about a failure. */
  logLabel: string;
}

/**
 * Uploads a file behind a placeholder and sends it, as an answer if one was being written. It goes on when the user
 * leaves the conversation.
 */
export async function sendUpload(conversation: Conversation, upload: Upload) {
  const { store } = conversation;
  const { reply } = store.getState();
  const previewUrl = URL.createObjectURL(upload.file);
  const { fileName, kind } = upload;
  store.setState({ upload: { kind, fileName, previewUrl, progress: 0 } });
  scrollToEnd(conversation, false);

  const showProgress = (percent: number) =>
    store.setState((state) => ({
      upload: state.upload && { ...state.upload, progress: Math.max(state.upload.progress, percent) },
    }));
  let isUploaded = false;
  // The message that follows the file needs the server.
  const endLongTask = startLongTask();
  try {
    const body = await upload.run(showProgress);
    isUploaded = true;
    await sendBody(conversation, body, reply);
  } catch (error) {
    console.error(upload.logLabel, error);
    store.setState({ upload: null });
    // Sending has shown its own failure.
    if (!isUploaded) showToast(error instanceof ApiError ? error.message : upload.failureText);
  } finally {
    endLongTask();
    URL.revokeObjectURL(previewUrl);
  }
}
