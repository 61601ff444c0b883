/*
 * Opens the microphone while the push-to-talk button is held and closes it afterwards. setMuted is
 * the way in: false runs startTalking, true runs stopTalking. Opening takes time, so isTalking is
 * set at the press and the store's isMuted follows once the microphone works, while talkNumber
 * tells a pending start that it was overtaken.
 */
import { setRecordingAudioFlag } from '#media/audioUnlock.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import { setTalkDucking } from '../audio/volume.ts';
import { canCaptureFrames, type FrameCapture, startPcmCapture } from './frameCapture.ts';
import { getPcmFallbackTargets } from './mesh.ts';
import { getMicrophoneStream, setMicrophoneEnabled } from './microphone.ts';
import { changeOwnEntry } from './participants.ts';
import { voiceStore } from './store.ts';
import { prepareVoiceAudio } from './voiceAudio.ts';
import { connectedVoiceSocket, sendVoiceEvent } from './voiceSocket.ts';

class UnsupportedError extends Error {}

const unsupportedText = 'این مرورگر از گفت‌وگوی صوتی پشتیبانی نمی‌کند.';
const refusedText = 'برای صحبت، دسترسی میکروفن را در تنظیمات مرورگر یا برنامه فعال کنید.';
const missingText = 'میکروفنی پیدا نشد. اتصال میکروفن را بررسی کنید.';
const failedText = 'میکروفن آماده نشد. دسترسی و اتصال میکروفن را بررسی کنید و دوباره دکمه را نگه دارید.';

let isTalking = false;
/** Incremented by every start and end, so that an earlier pending start is ignored. */
let talkNumber = 0;
let capture: FrameCapture | null = null;

function describeFailure(error: unknown): string {
  if (error instanceof UnsupportedError) return unsupportedText;
  const name = error instanceof DOMException ? error.name : '';
  if (name === 'NotAllowedError' || name === 'SecurityError') return refusedText;
  return name === 'NotFoundError' ? missingText : failedText;
}

/**
 * Leaves the store and the user's own entry to the caller, and tells the others only if a talk had
 * been announced.
 */
export function stopTalking() {
  talkNumber += 1;
  if (isTalking) sendVoiceEvent(socketEvents.voiceMuteState, { isMuted: true });
  isTalking = false;
  capture?.stop();
  capture = null;
  void setMicrophoneEnabled(false);
  setRecordingAudioFlag(false);
  setTalkDucking(false);
}

/** Sends frames over the socket to participants without a working peer connection. */
function sendFrames(roomId: string, context: AudioContext, stream: MediaStream) {
  return startPcmCapture(
    context,
    stream,
    (data, seq) => {
      // Targets are read anew for every frame, so the list follows changes in the mesh during a
      // talk. Volatile frames are discarded rather than queued when the connection is not ready.
      const message = { roomId, seq, data, targetUserIds: getPcmFallbackTargets() };
      connectedVoiceSocket()?.volatile.emit(socketEvents.voiceFrame, message);
    },
    () => getPcmFallbackTargets().length > 0,
  );
}

async function startTalking() {
  const { roomId, status } = voiceStore.getState();
  if (isTalking || status !== 'joined' || !roomId || !connectedVoiceSocket()) return;
  talkNumber += 1;
  const number = talkNumber;
  isTalking = true;
  // Before the microphone opens: the others hear nothing from somebody who is marked as muted.
  sendVoiceEvent(socketEvents.voiceMuteState, { isMuted: false });
  voiceStore.setState({ error: null });
  setRecordingAudioFlag(true);
  // Must run before the first await, while the call still counts as part of the user gesture.
  const context = prepareVoiceAudio();
  try {
    await setMicrophoneEnabled(true);
    // If a press makes the number 5, a release during opening makes it 6, and stopTalking has
    // already run by then.
    if (number !== talkNumber) return;
    const stream = getMicrophoneStream();
    if (!stream) throw new Error('Microphone is unavailable.');
    if (canCaptureFrames(context)) {
      if (context.state !== 'running') context.resume().catch(() => {});
      capture = sendFrames(roomId, context, stream);
    } else if (!globalThis.RTCPeerConnection) {
      throw new UnsupportedError();
    }
    setTalkDucking(true);
    changeOwnEntry({ isMuted: false });
    voiceStore.setState({ isMuted: false });
  } catch (error) {
    if (number !== talkNumber) return;
    // Also takes back the unmuted state that was announced before the microphone opened.
    stopTalking();
    voiceStore.setState({ error: describeFailure(error) });
  }
}

/** Push to talk: call it with false while the button is held. */
export function setMuted(muted: boolean) {
  if (!muted) return void startTalking();
  const wasMuted = voiceStore.getState().isMuted;
  // A release before the microphone is open finds isTalking true and isMuted still true: the start
  // is cancelled, and the store needs no change.
  if (isTalking || !wasMuted) stopTalking();
  if (wasMuted) return;
  changeOwnEntry({ isMuted: true });
  voiceStore.setState({ isMuted: true });
}
