/*
 * Sends avatars and chat media to the server as multipart forms that hold the blob under `file`.
 * Avatar calls go through `callApi`; chat uploads go through `uploadWithProgress`, which also
 * takes an optional progress callback.
 */
import { invalidateAvatarImageCache } from '../avatarCache.ts';
import { getAvatarPreviewUrl, getPrimaryAvatar } from '../hostMedia.ts';
import { callApi } from './client.ts';
import { type UploadProgress, uploadWithProgress } from './uploadWithProgress.ts';

function formOf(file: Blob): FormData {
  const form = new FormData();
  form.append('file', file);
  return form;
}

export const postUploadsAvatar = (token: string, file: Blob) =>
  callApi('POST', '/uploads/avatar', { token, form: formOf(file) });

export async function postUploadsAvatarDelete(token: string, url: string) {
  const answer = await callApi('POST', '/uploads/avatar/delete', { token, body: { url } });
  // The picture has a primary and a preview address, so both cache entries are dropped. This waits
  // for the server's answer: when the call rejects, the cache stays as it was.
  await Promise.all(
    [getPrimaryAvatar(url), getAvatarPreviewUrl(url)].map((held) => invalidateAvatarImageCache(held ?? '')),
  );
  return answer;
}

export const postUploadsChatImage = (token: string, file: Blob, onProgress?: UploadProgress) =>
  uploadWithProgress('/uploads/chat-image', token, formOf(file), onProgress);

export const postUploadsChatVideo = (token: string, file: Blob, onProgress?: UploadProgress) =>
  uploadWithProgress('/uploads/chat-video', token, formOf(file), onProgress);

export const postUploadsChatVoice = (token: string, file: Blob, onProgress?: UploadProgress) =>
  uploadWithProgress('/uploads/chat-voice', token, formOf(file), onProgress);
