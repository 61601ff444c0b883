import type { RoomListItem } from '#rules/records/room.ts';

const isFull = (room: RoomListItem) => room.currentPlayerCount >= room.maxPlayers;

/** True for a waiting room that only invited players may enter. */
export const isInvitationOnly = (room: RoomListItem) => room.isLocked && room.status === 'waiting';

/** The user may also return to his own room when it is full. */
export const canEnter = ({ canJoin, status }: RoomListItem) => status === 'waiting' && canJoin;

export function roomStatusChip(room: RoomListItem): { label: string; color: string } {
  if (room.status === 'waiting') {
    if (room.wasRemoved) return { label: 'اخراج شده‌اید', color: 'bg-[#d92b2b]' };
    return isFull(room)
      ? { label: 'اتاق پر شده', color: 'bg-[#d92b2b]' }
      : { label: 'در حال انتظار', color: 'bg-[#c77700]' };
  }
  return room.status === 'in_game'
    ? { label: 'در حال بازی', color: 'bg-[#0b78bf]' }
    : { label: 'بازی تمام شده', color: 'bg-[#66718a]' };
}

/** Message after a tap on a room that cannot be entered. */
export function closedReason(room: RoomListItem): string {
  if (room.wasRemoved) return 'شما از این اتاق اخراج شده‌اید';
  if (isFull(room)) return 'اتاق پر است';
  if (room.status === 'in_game') return 'بازی در حال انجام است';
  if (isInvitationOnly(room) && !room.canJoin) return 'ورود به این اتاق فقط با دعوت امکان‌پذیر است';
  return 'امکان ورود به این اتاق وجود ندارد';
}
