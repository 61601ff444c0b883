import { getSocket } from '#core/channel.ts';
import { sendMessage } from '#core/channelMessages.ts';
import type { ClientEvent, ClientMessages } from '#runtime/rules/channel/messages.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';

export interface RoomVisitor {
  roomId: string;
  token: string;
  /** UUID. The record behind it is replaced again and again while a room's page is open. */
  userId: string;
}

interface GoToOptions {
  /** Takes the page's place in the history, unless false. */
  replace?: boolean;
  /** For the room's other page, which shows it until it has heard of the room itself. */
  room?: RoomRecord | null;
}

/** One visit of a room's lobby or match page: what commands and message handlers need to know and to reach. */
export interface RoomVisit extends RoomVisitor {
  /** As the room's other page has shown it last; null when the user comes from elsewhere. */
  knownRoom: RoomRecord | null;
  rememberMembership: (gameId: string) => void;
  returnToRoomList: (gameId?: string) => void;
  wasRoomMember: () => boolean;
  goTo: (path: string, options?: GoToOptions) => void;
  /** Points, level and results have changed. */
  refreshResults: () => void;
}

export const isMember = ({ players }: RoomRecord, userId: string) =>
  players.some(({ userUuid }) => userUuid === userId);

export function emit<Event extends ClientEvent>(
  { token }: Pick<RoomVisitor, 'token'>,
  event: Event,
  message: ClientMessages[Event],
) {
  sendMessage(getSocket(token), event, message);
}
