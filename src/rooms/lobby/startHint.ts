import type { RoomRecord } from '#runtime/rules/records/room.ts';

/** What still keeps the owner from starting; null when nothing does. */
export function startHint(room: RoomRecord, areAssetsReady: boolean): string | null {
  if (!areAssetsReady) return 'صبر کنید تا دانلود فایل‌های بازی تمام شود';
  if (room.canStart) return null;
  const connected = room.players.filter((player) => player.isConnected).length;
  if (connected < room.minPlayers) return `حداقل ${room.minPlayers} بازیکن آنلاین لازم است`;
  if (room.game.slug === 'volleyball' && connected % 2 === 1) {
    return 'برای شروع والیبال دو تیم هم‌اندازه لازم است (۲، ۴ یا ۶ بازیکن)';
  }
  return 'همه بازیکن‌ها باید Ready باشند';
}
