import { createStore } from 'zustand/vanilla';
import type { VoiceParticipant } from '#runtime/rules/records/voice.ts';

interface VoiceState {
  status: 'idle' | 'joining' | 'joined' | 'failed';
  /** The room whose voice the user is in. */
  roomId: string | null;
  /** The session with which the room was entered. */
  token: string | null;
  /** The user's own entry. */
  currentUser: VoiceParticipant | null;
  /** Everybody in the room's voice, the user included, by public handle. */
  participants: VoiceParticipant[];
  /** The user does not talk. */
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

/** What the screens show of the room's live voice; they steer it with `controls.ts`. */
export const voiceStore = createStore<VoiceState>()(() => idleVoice);
