/** Marks that the user is leaving a room, so that nothing takes them back in; kept over a reload of the tab. */
interface PendingRoomLeave {
  roomId: string;
  /** Milliseconds since the epoch. */
  expiresAt: number;
}

const storageKey = 'nuvaro:pending-room-leave';
const lifetimeMs = 15_000;

export function markPendingRoomLeave(roomId: string) {
  const marker: PendingRoomLeave = { roomId, expiresAt: Date.now() + lifetimeMs };
  try {
    sessionStorage.setItem(storageKey, JSON.stringify(marker));
  } catch {
    // The leave goes on; at worst the user meets the room once more.
  }
}

export function readPendingRoomLeave(): PendingRoomLeave | null {
  try {
    const text = sessionStorage.getItem(storageKey);
    if (!text) return null;
    const marker: PendingRoomLeave | null = JSON.parse(text);
    const left = (marker?.expiresAt ?? 0) - Date.now();
    // More than the whole time is left when the device's clock was set back meanwhile.
    if (left > 0 && left <= lifetimeMs) return marker;
  } catch {
    // A broken marker goes the way of an expired one.
  }
  clearPendingRoomLeave();
  return null;
}

export const isPendingRoomLeave = (roomId: string) => readPendingRoomLeave()?.roomId === roomId;

/** Without a room any marker goes, else only that room's. */
export function clearPendingRoomLeave(roomId?: string) {
  if (roomId !== undefined && !isPendingRoomLeave(roomId)) return;
  try {
    sessionStorage.removeItem(storageKey);
  } catch {
    // Storage that can't be reached holds no marker either.
  }
}
