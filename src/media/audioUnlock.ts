/*
 * Gets sound going on devices that hold it back until a user gesture, and keeps the page's audio
 * session type in step with the microphone. An unlock sets the type, loops a silent element, wakes
 * the context, plays one empty frame and, on Apple touch devices, adds a faint tone. Element and
 * tone live in module variables and serve later unlocks until releaseAudioUnlock drops them.
 */
import { silentWavUrl } from './silence.ts';
import { createInlineAudio, wakeAudioContext } from './soundPlayback.ts';

/** The page's `navigator.audioSession.type`, an iOS API. */
type AudioSessionType = 'auto' | 'playback' | 'play-and-record';

declare global {
  interface Navigator {
    audioSession?: { type: AudioSessionType };
  }
}

let isRecording = false;
let isInLiveVoice = false;
/**
 * The last type that the session accepted. Null means unknown and makes the next sync write the
 * type again.
 */
let sessionType: AudioSessionType | null = null;
let keepAliveElement: HTMLAudioElement | null = null;
let keepAliveTone: { oscillator: OscillatorNode; gain: GainNode } | null = null;

function isAppleTouchDevice(): boolean {
  const device = globalThis.navigator;
  if (!device) return false;
  // An iPad may report MacIntel just like a Mac, so there more than one touch point decides.
  return (
    /iPad|iPhone|iPod/.test(device.userAgent) || (device.platform === 'MacIntel' && device.maxTouchPoints > 1)
  );
}

function setSessionType(type: AudioSessionType) {
  const session = globalThis.navigator?.audioSession;
  if (!session) return;
  try {
    session.type = type;
    sessionType = type;
  } catch {
    // Recurses once at most, since a refusal of "playback" is ignored. sessionType then holds
    // "playback", so a later sync with an open microphone tries "play-and-record" again.
    if (type === 'play-and-record') setSessionType('playback');
  }
}

/**
 * "playback" would mute an open microphone; "play-and-record" without one lowers the sound quality to that of a call.
 */
function syncSessionType() {
  const wanted = isRecording || isInLiveVoice ? 'play-and-record' : 'playback';
  if (wanted !== sessionType) setSessionType(wanted);
}

export function setRecordingAudioFlag(on: boolean) {
  if (on === isRecording) return;
  isRecording = on;
  syncSessionType();
}

export function setLiveVoiceAudioFlag(on: boolean) {
  if (on === isInLiveVoice) return;
  isInLiveVoice = on;
  syncSessionType();
}

export const forcePlayAndRecord = () => setSessionType('play-and-record');

export function resetAudioSessionType() {
  if (!isRecording && !isInLiveVoice) setSessionType('auto');
}

/** iOS distorts the sound unless the context has the device's own sample rate. */
export function createAudioContext(Context: typeof AudioContext): AudioContext {
  if (isAppleTouchDevice()) return new Context();
  try {
    return new Context({ sampleRate: 48000 });
  } catch {
    return new Context();
  }
}

function playKeepAliveElement() {
  if (!keepAliveElement) {
    keepAliveElement = createInlineAudio(silentWavUrl());
    keepAliveElement.loop = true;
    keepAliveElement.volume = 0.01;
    keepAliveElement.style.cssText = 'position:fixed;width:0;height:0;opacity:0;pointer-events:none';
    document.body.append(keepAliveElement);
  }
  // Browsers may refuse to play outside a gesture. The element is kept, and the next unlock tries
  // it again.
  keepAliveElement.play().catch(() => {});
}

function playSilentFrame(context: AudioContext) {
  const source = context.createBufferSource();
  source.buffer = context.createBuffer(1, 1, context.sampleRate || 22050);
  source.connect(context.destination);
  source.start();
}

function startKeepAliveTone(context: AudioContext) {
  // There is one tone for the whole module: a second context gets none until releaseAudioUnlock
  // has run.
  if (keepAliveTone || !isAppleTouchDevice()) return;
  const oscillator = context.createOscillator();
  const gain = context.createGain();
  oscillator.frequency.value = 440;
  gain.gain.value = 0.0001;
  oscillator.connect(gain).connect(context.destination);
  oscillator.start();
  keepAliveTone = { oscillator, gain };
}

/** Runs every step even when others throw: a failure of the sound must not affect the caller. */
function attempt(...steps: (() => void)[]) {
  for (const step of steps) {
    try {
      step();
    } catch {
      // The device does not support this step.
    }
  }
}

/** Call it in a user gesture; before that, phones play no sound. */
export function unlockAudioContext(context: AudioContext) {
  attempt(
    syncSessionType,
    playKeepAliveElement,
    () => wakeAudioContext(context),
    () => playSilentFrame(context),
    () => startKeepAliveTone(context),
  );
}

export async function unlockAudioContextAsync(context: AudioContext): Promise<void> {
  const isRunning = () => context.state === 'running';
  const wasRunning = isRunning();
  unlockAudioContext(context);
  // The state is read afresh, as the unlock may have started the context already.
  if (!isRunning()) await context.resume().catch(() => {});
  attempt(() => playSilentFrame(context));
  if (wasRunning) return;
  // The context was not running before, so the type is marked unknown to have it written once more
  // even if it is unchanged.
  sessionType = null;
  syncSessionType();
}

export function releaseAudioUnlock() {
  setRecordingAudioFlag(false);
  setLiveVoiceAudioFlag(false);
  // Must follow the two flags, whose setters may have just switched the type to "playback".
  setSessionType('auto');
  sessionType = null;
  const tone = keepAliveTone;
  const element = keepAliveElement;
  // Cleared before the steps below, so the next unlock builds both anew even if one of the steps
  // fails.
  keepAliveTone = null;
  keepAliveElement = null;
  attempt(
    () => tone?.oscillator.stop(),
    () => tone?.oscillator.disconnect(),
    () => tone?.gain.disconnect(),
    () => element?.pause(),
    () => element?.removeAttribute('src'),
    () => element?.load(),
    () => element?.remove(),
  );
}
