import { getSocket } from '#core/channel.ts';
import { sendMessage } from '#core/channelMessages.ts';
import { deviceAuthMessages } from '#core/credentials/deviceAuthError.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { clearPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import type { RoomVisitor } from '#core/roomChannel.ts';
import type { ClientEvent, ClientMessages } from '#rules/channel/messages.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { LeaveAnswer } from '#rules/records/match.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { socketEvents } from '#rules/socketEvents.ts';

interface GoToOptions {
  /** Replaces the current history entry, unless false. */
  replace?: boolean;
  /** Passed to the room's other page, which shows it until its own data arrive. */
  room?: RoomRecord | null;
}

/** Context of a room's lobby or match page for its commands and message handlers. */
export interface RoomVisit extends RoomVisitor {
  /** The room as the previous page showed it; null when the user comes from elsewhere. */
  knownRoom: RoomRecord | null;
  rememberMembership: (gameId: string) => void;
  /** `notice` tells the user why. */
  returnToRoomList: (gameId?: string, notice?: string) => void;
  wasRoomMember: () => boolean;
  goTo: (path: string, options?: GoToOptions) => void;
  /** Reloads points, level and results after a match. */
  refreshResults: () => void;
}

export const isMember = ({ players }: RoomRecord, userId: UserId) =>
  players.some(({ userUuid }) => userUuid === userId);

/** Without a connection the message is sent by the next one. */
export function emit<Event extends ClientEvent>(
  { token }: Pick<RoomVisitor, 'token'>,
  event: Event,
  message: ClientMessages[Event],
) {
  sendMessage(getSocket(token), event, message);
}

/**
 * For what the user has just decided: without a connection it is refused, as he may have changed his mind by the next
 * one. Tells him and returns false then.
 */
export function canDecide({ token }: Pick<RoomVisit, 'token'>): boolean {
  const { connected } = getSocket(token);
  if (!connected) showToast(deviceAuthMessages.network);
  return connected;
}

export function sendNow<Event extends ClientEvent>(
  visitor: Pick<RoomVisit, 'token'>,
  event: Event,
  message: ClientMessages[Event],
) {
  if (canDecide(visitor)) emit(visitor, event, message);
}

/** Whether the browser shows one of the room's pages. */
export const isRoomShown = (roomId: string) =>
  ['', '/lobby', '/game'].some((place) => location.pathname === `/rooms/${roomId}${place}`);

/**
 * Gives up the user's seat. If a match has begun before he could leave, he is led there, unless `isMatchMeant`. Without a
 * connection, which may be noticed only later, it is done by the next one, unless he is back in the room by then.
 */
export function sendLeave(
  { goTo, roomId, token }: Pick<RoomVisit, 'goTo' | 'roomId' | 'token'>,
  { isMatchMeant = false } = {},
) {
  const socket = getSocket(token);
  const send = (onlyWaiting: boolean) =>
    socket.emitWithAck(socketEvents.roomLeave, { roomId, onlyWaiting }).then((answer: LeaveAnswer) => {
      if (answer.ok) return;
      clearPendingRoomLeave(roomId);
      showToast(answer.message || 'خروج از اتاق ناموفق بود');
      if (answer.code === 'MATCH_HAS_BEGUN') goTo(`/rooms/${roomId}`);
    }, sendLater);
  const sendLater = () => socket.once('connect', () => isRoomShown(roomId) || send(true));
  if (socket.connected) send(!isMatchMeant);
  else sendLater();
}
