/*
 * Gives a room's display name; deletion wins over any stored name.
 */
import type { RoomChatSummary } from '#rules/records/staffRooms.ts';

export function roomNameLine({ name, roomDeleted }: RoomChatSummary): string {
  if (roomDeleted) return 'اتاق حذف‌شده';
  return name || 'اتاق بدون نام';
}
