import { setRecordingAudioFlag } from '#media/audioUnlock.ts';
import { holdBackgroundMusic } from './backgroundMusic.ts';
import { chatMediaPlayerStore } from './chatMediaPlayer.ts';

let isCapturing = false;

/** Silences the app, so that a voice note contains only the voice. Call it within the user's press. */
export function beginVoiceNoteCapture() {
  if (isCapturing) return;
  isCapturing = true;
  chatMediaPlayerStore.getState().pause();
  holdBackgroundMusic(true);
  setRecordingAudioFlag(true);
}

export function endVoiceNoteCapture() {
  if (!isCapturing) return;
  isCapturing = false;
  holdBackgroundMusic(false);
  setRecordingAudioFlag(false);
}
