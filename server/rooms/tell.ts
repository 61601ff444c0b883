import type { ServerEvent, ServerMessages } from '#runtime/rules/channel/messages.ts';
import { socketEvents } from '#runtime/rules/socketEvents.ts';
import type { ServerContext } from '../context.ts';
import type { Room } from '../store/rooms.ts';
import { roomRecord } from './records.ts';

/** Reaches every member wherever they are, so nobody needs to have entered a channel first. */
export function tellMembers<Event extends ServerEvent>(
  { tellUser }: ServerContext,
  { members }: Pick<Room, 'members'>,
  event: Event,
  payload: ServerMessages[Event],
) {
  for (const { userId } of members) tellUser(userId, event, payload);
}

/** After every change of a room. */
export function tellRoom(context: ServerContext, room: Readonly<Room>) {
  tellMembers(context, room, socketEvents.roomState, roomRecord(context, room));
}
