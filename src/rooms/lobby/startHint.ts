/*
 * Finds the first obstacle to a start, from the downloads to the game's own rule.
 */
import { findGame } from '#features/game/games.ts';
import type { RoomRecord } from '#rules/records/room.ts';

/** Why the owner cannot start yet; null when he can. */
export function startHint(room: RoomRecord, areAssetsReady: boolean): string | null {
  // Comes before canStart, so a room that could start still waits for the owner's files.
  if (!areAssetsReady) return 'صبر کنید تا دانلود فایل‌های بازی تمام شود';
  if (room.canStart) return null;
  const connected = room.players.filter((player) => player.isConnected).length;
  if (connected < room.minPlayers) return `حداقل ${room.minPlayers} بازیکن آنلاین لازم است`;
  return findGame(room.game.slug)?.startHint?.(connected) ?? 'همه بازیکن‌ها باید Ready باشند';
}
