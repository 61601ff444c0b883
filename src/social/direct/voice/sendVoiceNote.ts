/*
 * Wraps a recorded note in a named file and hands it to `sendUpload`, whose `run` callback uploads
 * it and encodes the returned address with the length in seconds as chat markup.
 */
import { encodeChatVoice } from '#core/chatMarkup.ts';
import { postUploadsChatVoice } from '#core/rest/uploads.ts';
import type { Conversation } from '../conversation.ts';
import { sendUpload } from '../media/sendUpload.ts';

/**
 * Codec suffixes don't matter: `audio/webm;codecs=opus` gives `webm`, as does an unknown type.
 */
function extensionOf(type: string): string {
  if (type.includes('mp4')) return 'm4a';
  return type.includes('ogg') ? 'ogg' : 'webm';
}

export function sendVoiceNote(conversation: Conversation, note: Blob, seconds: number) {
  const file = new File([note], `voice.${extensionOf(note.type)}`, { type: note.type });
  return sendUpload(conversation, {
    kind: 'voice',
    file,
    run: async (onProgress) =>
      encodeChatVoice((await postUploadsChatVoice(conversation.token, file, onProgress)).url, seconds),
    failureText: 'آپلود ویس ناموفق بود. لطفا دوباره تلاش کن.',
    logLabel: 'Chat voice upload error:',
  });
}
