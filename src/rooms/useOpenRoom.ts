import { useNavigate } from 'react-router';
import { clearPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import type { RoomRecord } from '#rules/records/room.ts';

/** Navigates to the lobby after joining a room. */
export function useOpenRoom() {
  const navigate = useNavigate();
  return ({ id, gameId }: RoomRecord) => {
    // The user returns to a room that he has just left, so its messages must be handled again.
    clearPendingRoomLeave(id);
    navigate(`/rooms/${id}`, { state: { roomGameId: gameId } });
  };
}
