import type { VipRoomItem } from '#rules/records/staffRooms.ts';

export function roomStatusLabel(status: VipRoomItem['status']): string {
  if (status === 'waiting') return 'در انتظار';
  return status === 'in_game' ? 'در حال بازی' : 'تمام‌شده';
}

/** Nobody can enter; the room's status says why, so lists leave this badge out. */
export const closedRoomBadge = { label: 'غیرقابل ورود', color: 'bg-[#fdeec0] text-[#855408]' };

export function roomAccessBadge({ isLocked, status }: Pick<VipRoomItem, 'isLocked' | 'status'>) {
  if (!isLocked) return { label: 'عمومی', color: 'bg-[#dbeafe] text-[#1d4ed8]' };
  return status === 'waiting' ? { label: 'خصوصی', color: 'bg-[#ffe0e6] text-[#be123c]' } : closedRoomBadge;
}
