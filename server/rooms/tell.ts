import type { ServerEvent, ServerMessages } from '#rules/channel/messages.ts';
import { socketEvents } from '#rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import type { Room } from '../store/rooms.ts';
import { roomRecord } from './records.ts';

/** Sends to every socket of every member, whichever page it shows. */
export function tellMembers<Event extends ServerEvent>(
  { tellUsers }: ServerContext,
  { members }: Pick<Room, 'members'>,
  event: Event,
  payload: ServerMessages[Event],
) {
  tellUsers(
    members.map(({ userId }) => userId),
    event,
    payload,
  );
}

/** Sends the room's state to its members. Call it after every change of a room. */
export function tellRoom(context: ServerContext, room: Readonly<Room>) {
  tellMembers(context, room, socketEvents.roomState, roomRecord(context, room));
}
