import type { UserId } from '../records/ids.ts';
import type { VoiceJoinAck, VoiceParticipant, VoiceSignal } from '../records/voice.ts';

interface RoomReference {
  roomId: string;
}

/** Users are named by UUID. */
interface TalkerReference extends RoomReference {
  userId: UserId;
}

export interface VoiceClientMessages {
  'voice:join': RoomReference;
  'voice:leave': RoomReference;
  'voice:mute-state': RoomReference & { isMuted: boolean };
  'voice:deafened-state': RoomReference & { isDeafened: boolean };
  'voice:signal': RoomReference & VoiceSignal & { targetUserId: UserId };
  'voice:frame': RoomReference & { seq: number; data: ArrayBuffer; targetUserIds: UserId[] };
}

export interface VoiceAcknowledgements {
  'voice:join': VoiceJoinAck;
}

export interface VoiceServerMessages {
  'voice:user-joined': RoomReference & { user: VoiceParticipant };
  /** About the user himself: his newer page has left, so that this one may join again. */
  'voice:user-left': TalkerReference;
  /** A newer page of the user takes part instead of this one. */
  'voice:replaced': RoomReference;
  'voice:mute-state': TalkerReference & { isMuted: boolean };
  'voice:deafened-state': TalkerReference & { isDeafened: boolean };
  'voice:signal': RoomReference & VoiceSignal & { fromUserId: UserId };
  'voice:frame': TalkerReference & { data: ArrayBuffer };
}
