/*
 * Turns a file that the user has picked into a chat message. The file is classified first; a
 * refusal ends in a toast, otherwise the uploader for its kind is handed to sendUpload. Each
 * uploader takes the token, the file and a progress callback, and returns the markup that becomes
 * the message's body.
 */
import { encodeChatImage, encodeChatMusic, encodeChatVideo } from '#core/chatMarkup.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postUploadsChatImage, postUploadsChatVideo, postUploadsChatVoice } from '#core/rest/uploads.ts';
import type { UploadProgress } from '#core/rest/uploadWithProgress.ts';
import { compressChatImage } from '../../compression/compressChatImage.ts';
import type { Conversation } from '../conversation.ts';
import { readAudioCoverArt } from './audioCoverArt.ts';
import { classifyFile } from './fileKinds.ts';
import { readAudioDuration } from './readAudioDuration.ts';
import { sendUpload } from './sendUpload.ts';

/**
 * Compressing reports no progress, so fixed small steps show that work has begun. The
 * placeholder's bar never moves back, so it waits at 5 until the upload itself has passed that.
 */
async function uploadImage(token: string, file: File, onProgress: UploadProgress) {
  onProgress(3);
  const picture = await compressChatImage(file);
  onProgress(5);
  return encodeChatImage((await postUploadsChatImage(token, picture, onProgress)).url);
}

const uploadVideo = async (token: string, file: File, onProgress: UploadProgress) =>
  encodeChatVideo((await postUploadsChatVideo(token, file, onProgress)).url);

/** Music is worth sending without its cover. */
async function uploadCover(token: string, file: File): Promise<string | undefined> {
  // Covers both reading and uploading the cover. A rejection here would otherwise fail the
  // Promise.all in uploadMusic and lose the whole message.
  try {
    const cover = await readAudioCoverArt(file);
    if (!cover) return undefined;
    // No progress callback is passed, so the bar follows the music file alone.
    return (await postUploadsChatImage(token, new File([cover], 'cover.jpg', { type: cover.type }))).url;
  } catch {
    return undefined;
  }
}

async function uploadMusic(token: string, file: File, onProgress: UploadProgress) {
  // The three run at the same time. An unknown length counts as 1 second and a missing cover is
  // undefined, while a failed upload of the music itself fails the whole message.
  const [seconds, { url }, coverUrl] = await Promise.all([
    readAudioDuration(file),
    postUploadsChatVoice(token, file, onProgress),
    uploadCover(token, file),
  ]);
  return encodeChatMusic(url, seconds, file.name, coverUrl);
}

/**
 * The keys are the kinds that classifyFile returns, so a lookup by kind finds its uploader.
 */
const uploads = { image: uploadImage, video: uploadVideo, music: uploadMusic };

/** Sends a picture, video or music file that the user has chosen. */
export async function sendFile(conversation: Conversation, file: File) {
  const { store, token } = conversation;
  const choice = classifyFile(file);
  if ('refusal' in choice) return showToast(choice.refusal);
  // The store has room for one upload, so a file picked while another upload or a message is on
  // its way is ignored without a toast.
  const { isSending, upload } = store.getState();
  if (isSending || upload) return;
  const { kind } = choice;
  await sendUpload(conversation, {
    kind,
    file,
    fileName: kind === 'music' ? file.name : undefined,
    // sendUpload keeps this function and calls it again on a retry, but only if the file has not
    // been uploaded yet.
    run: (onProgress) => uploads[kind](token, file, onProgress),
    failureText: 'آپلود فایل ناموفق بود. لطفا دوباره تلاش کن.',
    logLabel: 'Chat media upload error:',
  });
}
