import type { UserId } from '#rules/records/ids.ts';
import type { VoiceSignal } from '#rules/records/voice.ts';
import { releaseMicrophone, setMicrophoneUser } from './microphone.ts';
import { createPeer, type VoicePeer } from './peer.ts';

/** Peer-to-peer mesh: every participant is connected to every other one. Participants are identified by UUID. */
interface MeshOptions {
  userUuid: UserId;
  memberUuids: UserId[];
  sendSignal: (memberUuid: UserId, signal: VoiceSignal) => void;
  onMicrophoneLost: () => void;
}

let mesh: Omit<MeshOptions, 'memberUuids'> | null = null;
const peers = new Map<UserId, VoicePeer>();
const members = new Set<UserId>();
/** Signals that arrived before this page had joined. */
let earlySignals: [UserId, VoiceSignal][] = [];

function disconnectPeer(memberUuid: UserId) {
  peers.get(memberUuid)?.close();
  peers.delete(memberUuid);
}

/** A known participant who joins again has a new page, so the old connection is replaced. */
export function addVoicePeer(memberUuid: UserId) {
  if (mesh?.userUuid === memberUuid) return;
  members.add(memberUuid);
  if (!mesh) return;
  disconnectPeer(memberUuid);
  const { sendSignal, userUuid } = mesh;
  try {
    const peer = createPeer({
      isOfferer: userUuid < memberUuid,
      send: (signal) => sendSignal(memberUuid, signal),
    });
    peers.set(memberUuid, peer);
  } catch (error) {
    // PCM frames over the socket still reach the participant.
    console.warn('voice rtc unavailable for peer', error);
  }
}

export function removeVoicePeer(memberUuid: UserId) {
  members.delete(memberUuid);
  disconnectPeer(memberUuid);
}

export function receiveVoiceSignal(memberUuid: UserId, signal: VoiceSignal) {
  if (mesh) peers.get(memberUuid)?.receive(signal);
  else earlySignals.push([memberUuid, signal]);
}

/** Call it with every mark that the server sends; a new participant is muted. */
export const setVoicePeerMuted = (memberUuid: UserId, isMuted: boolean) =>
  peers.get(memberUuid)?.setMuted(isMuted);

export function stopVoiceMesh(keepMicrophone = false) {
  mesh = null;
  earlySignals = [];
  members.clear();
  for (const memberUuid of [...peers.keys()]) disconnectPeer(memberUuid);
  setMicrophoneUser(null);
  if (!keepMicrophone) releaseMicrophone();
}

export function startVoiceMesh({ memberUuids, ...options }: MeshOptions) {
  const signals = earlySignals;
  const known = new Set([...(mesh ? [] : members), ...memberUuids]);
  stopVoiceMesh(true);
  mesh = options;
  setMicrophoneUser({
    onOpen: () => {
      for (const peer of peers.values()) peer.attachMicrophone();
    },
    onLost: options.onMicrophoneLost,
  });
  for (const memberUuid of known) addVoicePeer(memberUuid);
  for (const [memberUuid, signal] of signals) receiveVoiceSignal(memberUuid, signal);
}

/** True when the participant is heard over the peer connection, so that frames are not needed. */
export const isPeerPlaybackReady = (memberUuid: UserId) => peers.get(memberUuid)?.isHeard() ?? false;

/** Participants whom our peer connection does not reach and who need frames over the socket. */
export const getPcmFallbackTargets = () =>
  [...members].filter((memberUuid) => !peers.get(memberUuid)?.hearsUs());
