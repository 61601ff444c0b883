/** Live voice of a room, as it travels on the channel. Users are named by UUID. */

export interface VoiceParticipant {
  userUuid: string;
  /** Public handle. */
  userId: string;
  avatarUrl: string | null;
  isMuted: boolean;
  /** Hears nobody. */
  isDeafened: boolean;
}

/** The members who were there already, or why the user may not join. */
export interface VoiceJoinAck {
  participants?: VoiceParticipant[];
  error?: string;
}

/** What two members tell each other to connect their pages. */
export interface VoiceSignal {
  kind: 'offer' | 'answer' | 'ice' | 'playback';
  /** Of an offer or answer. */
  sdp?: string;
  /** Of "ice". */
  candidate?: {
    candidate?: string;
    sdpMid?: string | null;
    sdpMLineIndex?: number | null;
    usernameFragment?: string | null;
  };
  /** Of "playback": the sender now hears the receiver over the peer connection. */
  ready?: boolean;
}

/** Samples a second of the frames on the wire: 16 bits, one channel, little-endian. */
export const VOICE_SAMPLE_RATE = 16_000;

/** 60 ms. */
export const VOICE_FRAME_SAMPLES = 960;
