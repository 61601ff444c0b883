import { setLiveVoiceAudioFlag } from '#media/audioUnlock.ts';

/** The current voice chat; without one the microphone is not opened. */
interface MicrophoneUser {
  onOpen: () => void;
  /** The microphone was unplugged or its permission revoked. */
  onLost: () => void;
}

const voiceMicConstraints: MediaTrackConstraints = {
  channelCount: 1,
  echoCancellation: true,
  noiseSuppression: true,
  autoGainControl: true,
};

let user: MicrophoneUser | null = null;
let stream: MediaStream | null = null;
let request: Promise<MediaStream> | null = null;
/** Incremented by each press and release of the talk button, so that an earlier request is ignored. */
let requestNumber = 0;

/** Shared with the voice recorder while it is open. */
export const getMicrophoneStream = () => stream;

export function getMicrophoneTrack(): MediaStreamTrack | null {
  const track = stream?.getAudioTracks()[0];
  return track?.readyState === 'live' ? track : null;
}

export function releaseMicrophone() {
  const released = stream;
  stream = null;
  for (const track of released?.getTracks() ?? []) track.stop();
  setLiveVoiceAudioFlag(false);
}

async function openMicrophone(opener: MicrophoneUser): Promise<MediaStream> {
  if (!globalThis.navigator?.mediaDevices?.getUserMedia) {
    throw new Error('Voice chat is not supported in this browser.');
  }
  const opened = await navigator.mediaDevices.getUserMedia({ audio: voiceMicConstraints });
  const track = opened.getAudioTracks()[0];
  if (user !== opener || track?.readyState !== 'live') {
    for (const unused of opened.getTracks()) unused.stop();
    if (user !== opener) throw new DOMException('Voice session ended.', 'AbortError');
    throw new Error('Microphone is unavailable.');
  }
  track.enabled = false;
  stream = opened;
  setLiveVoiceAudioFlag(true);
  track.addEventListener('ended', () => {
    if (stream !== opened) return;
    releaseMicrophone();
    user?.onLost();
  });
  opener.onOpen();
  return opened;
}

/** Opens the microphone muted; concurrent calls share one request. */
export async function acquireMicrophone(): Promise<MediaStream> {
  if (!user) throw new Error('Voice session has not joined.');
  if (stream && getMicrophoneTrack()) return stream;
  if (stream) releaseMicrophone();
  if (!request) {
    const opening = openMicrophone(user).finally(() => {
      if (request === opening) request = null;
    });
    request = opening;
  }
  return request;
}

function enableTracks(on: boolean) {
  for (const track of stream?.getAudioTracks() ?? []) track.enabled = on;
}

/** Off mutes the microphone without closing it, so that the next press needs no waiting. */
export async function setMicrophoneEnabled(on: boolean): Promise<void> {
  requestNumber += 1;
  const number = requestNumber;
  if (!on) return enableTracks(false);
  const acquired = await acquireMicrophone();
  if (number !== requestNumber) return;
  if (stream !== acquired || !getMicrophoneTrack()) throw new Error('Microphone is unavailable.');
  enableTracks(true);
}

/** A pending request for the microphone is abandoned. */
export function setMicrophoneUser(next: MicrophoneUser | null) {
  user = next;
  request = null;
  requestNumber += 1;
  enableTracks(false);
}
