import type { UserHandle, UserId } from './ids.ts';

/** Voice chat of a room. Users are identified by UUID. */

export interface VoiceParticipant {
  userUuid: UserId;
  userId: UserHandle;
  avatarUrl: string | null;
  isMuted: boolean;
  /** Has turned off the voice chat's sound. */
  isDeafened: boolean;
}

/** The other participants, or why the user cannot join. */
export interface VoiceJoinAck {
  participants?: VoiceParticipant[];
  error?: string;
}

/** WebRTC signaling message between two participants. */
export interface VoiceSignal {
  kind: 'offer' | 'answer' | 'ice' | 'playback';
  /** For "offer" and "answer". */
  sdp?: string;
  /** For "ice". */
  candidate?: {
    candidate?: string;
    sdpMid?: string | null;
    sdpMLineIndex?: number | null;
    usernameFragment?: string | null;
  };
  /** For "playback": whether the sender hears the receiver over the peer connection. */
  ready?: boolean;
}

/** Sample rate of PCM frames over the socket: 16 bits, mono, little-endian. */
export const VOICE_SAMPLE_RATE = 16_000;

/** Samples in a frame: 60 ms. */
export const VOICE_FRAME_SAMPLES = 960;
