/*
 * Opens a microphone for a voice note and turns the errors of doing so into texts for the user. It
 * prefers a copy of a stream that is already open, then asks with sound filters, and finally
 * without them.
 */
import { getMicrophoneStream } from '#core/voice/microphone.ts';

/** A second request without constraints would fail for the same reason. */
const finalErrors = [
  'NotAllowedError',
  'PermissionDeniedError',
  'NotFoundError',
  'DevicesNotFoundError',
  'SecurityError',
];

const unsupportedText = 'ضبط ویس در این دستگاه پشتیبانی نمی‌شود.';
const refusedText = 'اجازه میکروفون داده نشده. از تنظیمات مرورگر اجازه بده و دوباره نگه دار.';
const missingText = 'میکروفونی روی این دستگاه پیدا نشد.';
const busyText = 'میکروفون در حال استفاده توسط برنامه دیگری است.';

/**
 * Older browsers use names of their own for the same errors, so two names can share a text.
 */
const messages: Partial<Record<string, string>> = {
  NotAllowedError: refusedText,
  PermissionDeniedError: refusedText,
  NotFoundError: missingText,
  DevicesNotFoundError: missingText,
  NotReadableError: busyText,
  TrackStartError: busyText,
  SecurityError: 'برای ضبط ویس باید سایت را با HTTPS باز کنی.',
  AbortError: 'درخواست میکروفون لغو شد. دوباره دکمه را نگه دار.',
  NotSupportedError: unsupportedText,
};

/**
 * Anything thrown that is no error gives an empty name, which leads to the general text.
 */
const nameOf = (error: unknown) =>
  error instanceof DOMException || error instanceof Error ? error.name : '';

export const microphoneErrorMessage = (error: unknown): string =>
  messages[nameOf(error)] ?? 'ضبط ویس شروع نشد. دوباره تلاش کن.';

/** A copy of the voice chat's microphone if it is open: some phones cannot open it twice. */
export async function acquireVoiceNoteMicrophone(): Promise<MediaStream> {
  // Checked first: an insecure page has no mediaDevices either, and would be reported as an
  // unsupported device.
  if (!window.isSecureContext) {
    throw new DOMException('Microphone requires a secure context', 'SecurityError');
  }
  if (!navigator.mediaDevices?.getUserMedia) {
    throw new DOMException('getUserMedia unavailable', 'NotSupportedError');
  }
  const open = getMicrophoneStream();
  // A copy of an ended track would stay silent.
  if (open?.getAudioTracks().some(({ readyState }) => readyState === 'live')) {
    const copy = open.clone();
    // A clone inherits a muted state. Its tracks are separate, so this doesn't unmute the voice
    // chat.
    for (const track of copy.getAudioTracks()) track.enabled = true;
    return copy;
  }
  try {
    // Without `await`, a rejection would skip the catch below.
    return await navigator.mediaDevices.getUserMedia({
      audio: { echoCancellation: true, noiseSuppression: true },
    });
  } catch (error) {
    if (finalErrors.includes(nameOf(error))) throw error;
    return navigator.mediaDevices.getUserMedia({ audio: true });
  }
}
