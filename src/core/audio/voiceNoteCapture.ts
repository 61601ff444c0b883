import { setRecordingAudioFlag } from '#media/audioUnlock.ts';
import { holdBackgroundMusic } from './backgroundMusic.ts';
import { createChatMediaClaim } from './chatMediaClaims.ts';
import { chatMediaPlayerStore } from './chatMediaPlayer.ts';

let isCapturing = false;
const claim = createChatMediaClaim(() => {});

/** Silences the app, so that a voice note contains only the voice. Call it within the user's press. */
export function beginVoiceNoteCapture() {
  if (isCapturing) return;
  isCapturing = true;
  chatMediaPlayerStore.getState().pause();
  // Pauses videos.
  claim.claim();
  holdBackgroundMusic(true);
  setRecordingAudioFlag(true);
}

export function endVoiceNoteCapture() {
  if (!isCapturing) return;
  isCapturing = false;
  claim.release();
  holdBackgroundMusic(false);
  setRecordingAudioFlag(false);
}
