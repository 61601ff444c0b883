import type { VoiceSignal } from '#runtime/rules/records/voice.ts';
import { releaseMicrophone, setMicrophoneUser } from './microphone.ts';
import { createPeer, type VoicePeer } from './peer.ts';

/** Every member of a room's voice is connected to every other one. Members are named by UUID. */
interface MeshOptions {
  userUuid: string;
  memberUuids: string[];
  sendSignal: (memberUuid: string, signal: VoiceSignal) => void;
  onMicrophoneLost: () => void;
}

let mesh: Omit<MeshOptions, 'memberUuids'> | null = null;
const peers = new Map<string, VoicePeer>();
const members = new Set<string>();
/** What others sent while this page was still joining. */
let earlySignals: [string, VoiceSignal][] = [];

function disconnectPeer(memberUuid: string) {
  peers.get(memberUuid)?.close();
  peers.delete(memberUuid);
}

/** A member who is known already has come back with a new page: the old connection leads nowhere. */
export function addVoicePeer(memberUuid: string) {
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
    // Frames over the channel still reach the member.
    console.warn('voice rtc unavailable for peer', error);
  }
}

export function removeVoicePeer(memberUuid: string) {
  members.delete(memberUuid);
  disconnectPeer(memberUuid);
}

export function receiveVoiceSignal(memberUuid: string, signal: VoiceSignal) {
  if (mesh) peers.get(memberUuid)?.receive(signal);
  else earlySignals.push([memberUuid, signal]);
}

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

/** The member is heard over the connection, so no frames are needed. */
export const isPeerPlaybackReady = (memberUuid: string) => peers.get(memberUuid)?.isHeard() ?? false;

/** Who would not hear us without frames. */
export const getPcmFallbackTargets = () =>
  [...members].filter((memberUuid) => !peers.get(memberUuid)?.hearsUs());
