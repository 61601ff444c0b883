import type { RoomErrorMessage } from '#runtime/rules/records/match.ts';
import { withoutJoiners } from '../messages/joiners.ts';

/** How this tab came into a room, so that losing the room leads back to the right list. */
interface RoomReturnRecord {
  roomId: string;
  gameId: string;
  /** The router's key of the page visit that entered the room. */
  entryKey: string;
}

const storageKey = 'nuvaro:room-return';

export function readRoomReturn(): RoomReturnRecord | null {
  try {
    return JSON.parse(sessionStorage.getItem(storageKey) ?? 'null');
  } catch {
    return null;
  }
}

export function writeRoomReturn(record: RoomReturnRecord) {
  try {
    sessionStorage.setItem(storageKey, JSON.stringify(record));
  } catch {
    // Until the next reload the page remembers by itself.
  }
}

const goneCodes = ['ROOM_NOT_FOUND', 'ROOM_MEMBERSHIP_LOST'];
const goneMessages = ['اتاق پیدا نشد', 'Room not found', 'You are not a member of this room'];

/** The user is out of the room, or there is no such room any more. */
export function isRoomGoneError({ code, message }: Pick<RoomErrorMessage, 'code' | 'message'>): boolean {
  return goneCodes.includes(code ?? '') || goneMessages.includes(withoutJoiners(message));
}
