import type { RoomListItem } from './records/room.ts';
import type { UserRecord } from './records/user.ts';

/** Public handle of the support account. */
export const supportUserId = '100000000001';
export const defaultBanReason =
  'شما به دلیل رعایت نکردن قوانین و یا ریپورت شدن توسط دیگران توسط ناظر بازی بن شدید';
export const chatBanMessage = 'شما از چت کردن منع شده‌اید';
/** Characters of a written message. */
export const chatMessageMaxLength = 1000;
export const uneditableMessageNotice = 'پیام‌های عکس، ویدیو، ویس، موزیک یا دعوت قابل ویرایش نیستند.';
/** Phone contacts are compared in requests of at most this many numbers. */
export const contactsChunkSize = 500;

export function isStaffRole(role: string | null | undefined): boolean {
  return role === 'admin' || role === 'observer';
}

export function showsStaffBadge(user: Partial<Pick<UserRecord, 'role' | 'showStaffBadge'>>): boolean {
  return isStaffRole(user.role) && user.showStaffBadge !== false;
}

const banDateFormat = new Intl.DateTimeFormat('fa-IR-u-ca-persian-nu-latn', {
  timeZone: 'Asia/Tehran',
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
});

export function formatBanNotice(
  reason: string | null | undefined,
  until: Date | string | number | null | undefined,
): string {
  const end = new Date(until ?? Number.NaN);
  const scope = Number.isNaN(end.getTime())
    ? 'تا پایان تایم‌اوت نمی‌توانید از برنامه استفاده کنید.'
    : `تا تاریخ ${banDateFormat.format(end)} نمی‌توانید از برنامه استفاده کنید.`;
  return `${reason?.trim() || defaultBanReason}\n\n${scope}`;
}

/** When developers paused the match, in milliseconds since the epoch; null while it runs. */
export function getDevPausedAt(state: { devPausedAt?: unknown } | null | undefined): number | null {
  const pausedAt = state?.devPausedAt;
  return typeof pausedAt === 'number' && Number.isFinite(pausedAt) ? pausedAt : null;
}

/** Key of a playing card, such as "10_hearts". */
export function cardKey(card: { rank: string; suit: string }): string {
  return `${card.rank}_${card.suit}`;
}

type ListedRoom = Pick<RoomListItem, 'status' | 'currentPlayerCount' | 'maxPlayers' | 'createdAt'> &
  Partial<Pick<RoomListItem, 'hasHumanPlayers' | 'players'>>;

export function isRoomJoinable(
  room: Pick<ListedRoom, 'status' | 'currentPlayerCount' | 'maxPlayers'>,
): boolean {
  return room.status === 'waiting' && room.currentPlayerCount < room.maxPlayers;
}

export function roomHasHumans(room: Pick<ListedRoom, 'hasHumanPlayers' | 'players'>): boolean {
  return room.hasHumanPlayers === true || (room.players ?? []).some((player) => player.isBot !== true);
}

/** Compare function for rooms lists: rooms that can be joined first, then rooms with people, then the newest. */
export function compareRoomsForList(a: ListedRoom, b: ListedRoom): number {
  return (
    Number(isRoomJoinable(b)) - Number(isRoomJoinable(a)) ||
    Number(roomHasHumans(b)) - Number(roomHasHumans(a)) ||
    Date.parse(b.createdAt) - Date.parse(a.createdAt)
  );
}
