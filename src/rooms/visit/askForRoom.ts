import { getRoom } from '#core/rest/rooms.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import type { RoomVisitor } from './roomVisit.ts';

interface RoomPage extends Pick<RoomVisitor, 'roomId' | 'token'> {
  store: { getState: () => { room: RoomRecord | null } };
}

/** The room as the server has it. What the channel tells while the answer is on its way is newer than that. */
export async function askForRoom({ roomId, store, token }: RoomPage): Promise<RoomRecord> {
  const shown = store.getState().room;
  const answer = await getRoom(roomId, token);
  const { room } = store.getState();
  return room && room !== shown ? room : answer;
}
