import type { UserId } from '../records/ids.ts';
import type { LeaveAnswer, RoomErrorMessage, RoomUserLeftMessage } from '../records/match.ts';
import type { RoomRecord, RoomSettings } from '../records/room.ts';

interface RoomReference {
  roomId: string;
}

interface MemberReference extends RoomReference {
  userId: UserId;
}

export interface RoomClientMessages {
  /** `matchId`: the match that the page shows, running or not. */
  'room:join': RoomReference & { existingMemberOnly: boolean; matchId?: string };
  /** `onlyWaiting`: sent from the lobby or late, so that it must not give up a match that has begun since. */
  'room:leave': RoomReference & { onlyWaiting?: boolean };
  'room:ready': RoomReference;
  'room:unready': RoomReference;
  /** `startId`: chosen by the client, so that a repeated request starts no second match. */
  'room:start-game': RoomReference & { startId?: string };
  'room:kick': MemberReference;
  'room:transfer-ownership': MemberReference;
  'room:change-team': MemberReference;
  'room:update-settings': RoomReference & { settings: RoomSettings; name: string };
}

export interface RoomAcknowledgements {
  'room:leave': LeaveAnswer;
  // The command was carried out or refused.
  'room:ready': null;
  'room:unready': null;
  'room:start-game': null;
  'room:kick': null;
  'room:transfer-ownership': null;
  'room:change-team': null;
  'room:update-settings': null;
}

export interface RoomServerMessages {
  'room:state': RoomRecord;
  'room:user-left': RoomUserLeftMessage;
  'room:error': RoomErrorMessage;
  /** A match ended without this player, who was away for too long. The message is Persian. */
  'room:absence-notice': { message: string };
  /** Null when the ban was lifted. */
  'room:chat-ban-changed': { chatBanUntil: string | null };
}
