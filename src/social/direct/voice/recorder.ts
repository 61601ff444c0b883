/*
 * Records a voice note while a pointer is held down and hands the result to `send`. `start` opens
 * a take, asks for the microphone and then runs a MediaRecorder; letting go or reaching the time
 * limit stops that recorder, and its stop event leads to `finish`, which sends or drops the note.
 * The closure's `take` marks the press that currently counts, so callbacks that come late compare
 * themselves with it and give up when it has moved on. The store mirrors the recording for the
 * interface and is null outside one.
 */
import { createStore } from 'zustand/vanilla';
import { beginVoiceNoteCapture, endVoiceNoteCapture } from '#core/audio/voiceNoteCapture.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { acquireVoiceNoteMicrophone, microphoneErrorMessage } from './microphone.ts';

export const voiceNoteMinSeconds = 0.8;
export const voiceNoteMaxSeconds = 180;
export const voiceNoteCancelDistancePx = 72;
/** A finger's middle comes no nearer to the edge of the screen. */
const screenEdgePx = 8;
const chunkMs = 250;
const clockMs = 200;

const recorderTypes = [
  'audio/webm;codecs=opus',
  'audio/webm',
  'audio/mp4',
  'audio/ogg;codecs=opus',
  'audio/ogg',
];

export function pickVoiceRecorderMimeType(): string | undefined {
  if (typeof MediaRecorder === 'undefined') return undefined;
  return recorderTypes.find((type) => MediaRecorder.isTypeSupported(type));
}

export interface VoiceNoteRecordingState {
  elapsedSec: number;
  /** Letting go now discards the recording. */
  cancelArmed: boolean;
}

/** One press of the button, from the request for the microphone to the end of the recording. */
interface Take {
  pointerId: number;
  startX: number;
  isHeld: boolean;
  /** Ends its window listeners. */
  pointer: AbortController;
  stream: MediaStream | null;
  recorder: MediaRecorder | null;
  chunks: Blob[];
  startedAt: number;
  clock: ReturnType<typeof setInterval> | undefined;
}

const stopRecorder = (recorder: MediaRecorder | null) => {
  if (recorder && recorder.state !== 'inactive') recorder.stop();
};

const stopTracks = (stream: MediaStream | null) => {
  for (const track of stream?.getTracks() ?? []) track.stop();
};

/** Records while a finger rests on the button. `send` receives the finished note and its seconds. */
export function createVoiceNoteRecorder(send: (note: Blob, seconds: number) => void) {
  const store = createStore<{ recording: VoiceNoteRecordingState | null }>()(() => ({ recording: null }));
  let take: Take | null = null;

  // Frees what a take holds, at whatever stage it ended: a clock or stream still unset is simply
  // passed over. It clears `take`, so a callback of this take that runs later finds itself
  // outdated.
  function release({ clock, pointer, stream }: Take) {
    clearInterval(clock);
    pointer.abort();
    stopTracks(stream);
    endVoiceNoteCapture();
    take = null;
    store.setState({ recording: null });
  }

  /** Ends a recording without sending it. */
  function abandon() {
    if (!take) return;
    const { recorder } = take;
    // Releasing first makes `take` null before the recorder's stop event arrives, so `finish`
    // returns early and nothing is sent.
    release(take);
    stopRecorder(recorder);
  }

  function finish(current: Take, type: string) {
    // An abandoned recorder still reports its end.
    if (take !== current) return;
    const seconds = Math.max(0, (performance.now() - current.startedAt) / 1000);
    // Read before `release`, which sets the recording to null and would lose the armed state.
    const isCancelled = store.getState().recording?.cancelArmed;
    release(current);
    if (isCancelled) return;
    if (seconds < voiceNoteMinSeconds || current.chunks.length === 0) return showToast('ویس خیلی کوتاه بود.');
    send(new Blob(current.chunks, { type }), Math.min(seconds, voiceNoteMaxSeconds));
  }

  function followPointer(current: Take) {
    const { signal } = current.pointer;
    const isOurs = (event: PointerEvent) => event.pointerId === current.pointerId;
    const letGo = (event: PointerEvent) => {
      if (!isOurs(event)) return;
      current.isHeld = false;
      // While the microphone is still pending the recorder is null and this does nothing; `start`
      // then sees `isHeld` as false and gives the stream back.
      stopRecorder(current.recorder);
      current.pointer.abort();
    };
    window.addEventListener('pointerup', letGo, { signal });
    window.addEventListener('pointercancel', letGo, { signal });
    const room = Math.max(current.startX - screenEdgePx, current.startX / 2);
    // A press near the left edge gets a shorter way to cancel: from 300 px it takes the full 72,
    // from 40 px it takes 32, and from 10 px it takes 5, half the way to the edge.
    const cancelDistance = Math.min(voiceNoteCancelDistancePx, room);
    const move = (event: PointerEvent) => {
      const { recording } = store.getState();
      const cancelArmed = event.clientX - current.startX <= -cancelDistance;
      if (!isOurs(event) || !recording || recording.cancelArmed === cancelArmed) return;
      store.setState({ recording: { ...recording, cancelArmed } });
    };
    window.addEventListener('pointermove', move, { signal });
  }

  function record(current: Take, stream: MediaStream) {
    // Stored before the recorder is built, so that `release` can stop the tracks if the
    // constructor throws.
    current.stream = stream;
    const type = pickVoiceRecorderMimeType();
    const recorder = new MediaRecorder(stream, type ? { mimeType: type } : undefined);
    current.recorder = recorder;
    recorder.ondataavailable = ({ data }) => {
      if (data.size > 0) current.chunks.push(data);
    };
    recorder.onstop = () => finish(current, recorder.mimeType || type || 'audio/webm');
    recorder.start(chunkMs);
    current.startedAt = performance.now();
    store.setState({ recording: { elapsedSec: 0, cancelArmed: false } });
    current.clock = setInterval(() => {
      const elapsedSec = (performance.now() - current.startedAt) / 1000;
      store.setState(({ recording }) => ({ recording: recording && { ...recording, elapsedSec } }));
      // Checked once per tick, so a take can run slightly past 180 seconds; `finish` caps the
      // reported length.
      if (elapsedSec >= voiceNoteMaxSeconds) stopRecorder(recorder);
    }, clockMs);
  }

  async function start({ clientX, pointerId }: Pick<PointerEvent, 'clientX' | 'pointerId'>) {
    if (take) return;
    if (typeof MediaRecorder === 'undefined' || !navigator.mediaDevices?.getUserMedia) {
      return showToast(microphoneErrorMessage(new DOMException('', 'NotSupportedError')));
    }
    const current: Take = {
      pointerId,
      startX: clientX,
      isHeld: true,
      pointer: new AbortController(),
      stream: null,
      recorder: null,
      chunks: [],
      startedAt: 0,
      clock: undefined,
    };
    // Set before the wait for the microphone, so a second press meanwhile is ignored.
    take = current;
    beginVoiceNoteCapture();
    followPointer(current);
    try {
      const stream = await acquireVoiceNoteMicrophone();
      // The take was abandoned during the wait, when it had no stream yet, so the tracks must be
      // stopped here.
      if (take !== current) return stopTracks(stream);
      if (current.isHeld) return record(current, stream);
      stopTracks(stream);
      abandon();
      showToast('میکروفون آماده است. دوباره دکمه را نگه دارید تا ویس ضبط شود.', 'success');
    } catch (error) {
      if (take !== current) return;
      console.error('Voice record start error:', error);
      abandon();
      showToast(microphoneErrorMessage(error));
    }
  }

  return { store, start, abandon };
}

export type VoiceNoteRecorder = ReturnType<typeof createVoiceNoteRecorder>;
