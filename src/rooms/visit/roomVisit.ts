import { getSocket } from '#core/channel.ts';
import { sendMessage } from '#core/channelMessages.ts';
import type { RoomVisitor } from '#core/roomChannel.ts';
import type { ClientEvent, ClientMessages } from '#rules/channel/messages.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RoomRecord } from '#rules/records/room.ts';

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

export function emit<Event extends ClientEvent>(
  { token }: Pick<RoomVisitor, 'token'>,
  event: Event,
  message: ClientMessages[Event],
) {
  sendMessage(getSocket(token), event, message);
}
