import type { VipAccessRoom } from '#runtime/rules/records/staffRooms.ts';

export function roomStatusLabel(status: VipAccessRoom['status']): string {
  if (status === 'waiting') return 'در انتظار';
  return status === 'in_game' ? 'در حال بازی' : 'تمام‌شده';
}

/** Null when nobody can enter; the room's status then says why. */
export function roomAccessBadge({ isLocked, status }: Pick<VipAccessRoom, 'isLocked' | 'status'>) {
  if (!isLocked) return { label: 'عمومی', color: 'bg-[#dbeafe] text-[#1d4ed8]' };
  return status === 'waiting' ? { label: 'خصوصی', color: 'bg-[#ffe0e6] text-[#be123c]' } : null;
}
