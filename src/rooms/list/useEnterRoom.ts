import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { showToast } from '#core/messages/toastStore.ts';
import { clearPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { postGameRooms, postRoomJoin } from '#core/rest/rooms.ts';
import { sessionStore } from '#core/session/store.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { errorMessageOr } from '../failureText.ts';

const logStyle = 'color:#ef4444;font-weight:bold';

/** The two ways from a game's rooms list into a room. */
export function useEnterRoom(gameId: string) {
  const navigate = useNavigate();
  const cache = useQueryClient();

  const goIn = ({ id, gameId: roomGameId }: RoomRecord) => {
    // Coming back into a room that was just left: its messages count again.
    clearPendingRoomLeave(id);
    navigate(`/rooms/${id}`, { state: { roomGameId } });
  };
  const create = useMutation({
    mutationFn: () => postGameRooms(gameId, sessionStore.getState().token ?? ''),
    onSuccess: (room) => {
      void cache.invalidateQueries({ queryKey: ['rooms', gameId] });
      void cache.invalidateQueries({ queryKey: ['games'] });
      goIn(room);
    },
    onError: (error) => {
      console.error(`%c[NuVaro][rooms] createRoom failed (gameId=${gameId})`, logStyle, error);
      showToast(errorMessageOr(error, 'خطا در ساخت روم'));
    },
  });
  const join = useMutation({
    mutationFn: (roomId: string) => postRoomJoin(roomId, sessionStore.getState().token ?? ''),
    onSuccess: goIn,
    onError: (error) => {
      console.error('%c[NuVaro][rooms] joinRoom failed', logStyle, error);
      showToast(errorMessageOr(error, 'خطا در ورود به روم'));
    },
  });
  return { create, join };
}
