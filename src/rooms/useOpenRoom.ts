import { useNavigate } from 'react-router';
import { clearPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';

/** Leads a new member into the lobby. */
export function useOpenRoom() {
  const navigate = useNavigate();
  return ({ id, gameId }: RoomRecord) => {
    // Coming back into a room that was just left: its messages count again.
    clearPendingRoomLeave(id);
    navigate(`/rooms/${id}`, { state: { roomGameId: gameId } });
  };
}
