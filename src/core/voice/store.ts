import { createStore } from 'zustand/vanilla';
import type { VoiceParticipant } from '#rules/records/voice.ts';

interface VoiceState {
  status: 'idle' | 'joining' | 'joined' | 'failed';
  /** Null while the user is in no voice chat. */
  roomId: string | null;
  /** Session token with which the user joined. */
  token: string | null;
  /** The user's own entry. */
  currentUser: VoiceParticipant | null;
  /** All participants of the room's voice chat, including the user, sorted by public handle. */
  participants: VoiceParticipant[];
  /** False only while the user talks. */
  isMuted: boolean;
  /** Persian. */
  error: string | null;
}

export const idleVoice: VoiceState = {
  status: 'idle',
  roomId: null,
  token: null,
  currentUser: null,
  participants: [],
  isMuted: true,
  error: null,
};

/** State of the room's voice chat for the UI, which controls it with `controls.ts`. */
export const voiceStore = createStore<VoiceState>()(() => idleVoice);
