import { forgetRoomReturn } from './match/roomReturn.ts';

/** Set while the user is leaving a room, so that nothing makes them join it again; survives a reload of the tab. */
interface PendingRoomLeave {
  roomId: string;
  /** Milliseconds since the epoch. */
  expiresAt: number;
}

const storageKey = 'nuvaro:pending-room-leave';
const lifetimeMs = 15_000;

export function markPendingRoomLeave(roomId: string) {
  forgetRoomReturn(roomId);
  const marker: PendingRoomLeave = { roomId, expiresAt: Date.now() + lifetimeMs };
  try {
    sessionStorage.setItem(storageKey, JSON.stringify(marker));
  } catch {
    // Without the mark the app may open the room once more.
  }
}

export function readPendingRoomLeave(): PendingRoomLeave | null {
  try {
    const text = sessionStorage.getItem(storageKey);
    if (!text) return null;
    const marker: PendingRoomLeave | null = JSON.parse(text);
    const left = (marker?.expiresAt ?? 0) - Date.now();
    // A longer remaining time means that the device's clock was set back.
    if (left > 0 && left <= lifetimeMs) return marker;
  } catch {
    // An invalid mark is removed like an expired one.
  }
  clearPendingRoomLeave();
  return null;
}

export const isPendingRoomLeave = (roomId: string) => readPendingRoomLeave()?.roomId === roomId;

/** Without `roomId` it removes any mark, else only that room's. */
export function clearPendingRoomLeave(roomId?: string) {
  if (roomId !== undefined && !isPendingRoomLeave(roomId)) return;
  try {
    sessionStorage.removeItem(storageKey);
  } catch {
    // Inaccessible storage has no mark to remove.
  }
}
