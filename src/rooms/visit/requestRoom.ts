import { getRoom } from '#core/rest/rooms.ts';
import type { RoomVisitor } from '#core/roomChannel.ts';
import type { RoomRecord } from '#rules/records/room.ts';

interface RoomPage extends Pick<RoomVisitor, 'roomId' | 'token'> {
  store: { getState: () => { room: RoomRecord | null } };
}

/** Requests the room. Socket messages that arrive during the request are newer than the response and win. */
export async function requestRoom({ roomId, store, token }: RoomPage): Promise<RoomRecord> {
  const shown = store.getState().room;
  const answer = await getRoom(roomId, token);
  const { room } = store.getState();
  return room && room !== shown ? room : answer;
}
