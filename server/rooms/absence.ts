/*
 * Leaves a message for a member who loses his room by staying away, and hands it over when he has
 * a socket again. The text is chosen and stored while the room still holds his entry and its
 * match, because both decide what he is told. Between the two calls it lies in `absenceNotices`
 * under his user id.
 */
import { getGameDefinition, isTool } from '#rules/catalogue.ts';
import { gameLeavePenalty } from '#rules/matchPoints.ts';
import type { UserId } from '#rules/records/ids.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ChannelSocket } from '../channel/connection.ts';
import type { ServerContext } from '../context.ts';
import { gameModuleOrRefuse } from '../games/modules.ts';
import type { Room } from '../store/rooms.ts';
import { memberOf } from './members.ts';
import { graceMs } from './timing.ts';

const endedText = 'بازی وقتی نبودید تمام شد؛ نتیجه‌اش در تاریخچه بازی‌هاست.';
const leftText = 'چون بیش از یک دقیقه نبودید، از بازی خارج شدید';

/**
 * True if the last match ended less than `graceMs` before his deadline. With a deadline of
 * 12:01:00 and 60 000 ms, an end at 12:00:20 counts, but one at 11:59:50 does not. Without a
 * deadline or a finished match there is nothing to miss.
 */
function hasMissedEnd(room: Readonly<Room>, userId: UserId): boolean {
  const until = memberOf(room, userId)?.disconnectedUntil;
  if (!until || !room.lastFinish) return false;
  return Date.parse(room.lastFinish.at) > Date.parse(until) - graceMs;
}

/** What this member will miss when he loses the room now; null without a match. */
function noticeFor({ store }: ServerContext, room: Readonly<Room>, userId: UserId) {
  const { matchId, slug } = room;
  if (isTool(slug)) return null;
  const match = store.matches.get(matchId ?? '');
  if (!match) return hasMissedEnd(room, userId) ? endedText : null;
  // A match that is already ending costs him nothing by his absence, so he reads that it ended,
  // not that he left.
  if (gameModuleOrRefuse(slug).ending(match.state)) return endedText;
  // Points are named only where leaving in mid-match finishes the match.
  const isForfeit = getGameDefinition(slug)?.midMatchLeave === 'finish_match';
  return isForfeit ? `${leftText} و ${gameLeavePenalty(slug).points} امتیاز از دست دادید.` : `${leftText}.`;
}

/** Call it before a member who did not come back is removed. */
export function keepAbsenceNotice(context: ServerContext, roomId: string, userId: UserId) {
  const room = context.store.rooms.get(roomId);
  // Once the member is removed, `hasMissedEnd` finds no deadline and the notice for a finished
  // match would be lost.
  const message = room && noticeFor(context, room, userId);
  if (message) context.store.absenceNotices.put({ id: userId, message });
}

export function tellAbsenceNotice({ store }: ServerContext, socket: ChannelSocket, userId: UserId) {
  const notice = store.absenceNotices.get(userId);
  if (!notice) return;
  // Deleted as it is sent, so a second visit brings no repeat.
  store.absenceNotices.delete(userId);
  socket.emit(socketEvents.roomAbsenceNotice, { message: notice.message });
}
