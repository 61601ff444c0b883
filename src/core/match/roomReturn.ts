import type { RoomErrorMessage } from '#rules/records/match.ts';
import { withoutJoiners } from '../messages/joiners.ts';

/** How this tab entered a room, so that the user returns to the right list after losing it. */
interface RoomReturnRecord {
  roomId: string;
  gameId: string;
  /** React Router's location key of the page that entered the room. */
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
    // The module's own memory is enough until a reload.
  }
}

/** For a user who has left the room: he may come back as a newcomer, also by the same address. */
export function forgetRoomReturn(roomId: string) {
  if (readRoomReturn()?.roomId === roomId) sessionStorage.removeItem(storageKey);
}

const goneCodes = ['ROOM_NOT_FOUND', 'ROOM_MEMBERSHIP_LOST'];
const goneMessages = ['اتاق پیدا نشد', 'Room not found', 'You are not a member of this room'];

/** The room does not exist any more, or the user is not a member. */
export function isRoomGoneError({ code, message }: Pick<RoomErrorMessage, 'code' | 'message'>): boolean {
  return goneCodes.includes(code ?? '') || goneMessages.includes(withoutJoiners(message));
}
