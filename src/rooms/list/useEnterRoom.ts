import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { postGameRooms, postRoomJoin } from '#core/rest/rooms.ts';
import { sessionStore } from '#core/session/store.ts';
import { useOpenRoom } from '../useOpenRoom.ts';

const logStyle = 'color:#ef4444;font-weight:bold';

/** The two ways from a game's rooms list into a room. */
export function useEnterRoom(gameId: string) {
  const openRoom = useOpenRoom();
  const cache = useQueryClient();

  const create = useMutation({
    mutationFn: () => postGameRooms(gameId, sessionStore.getState().token ?? ''),
    onSuccess: (room) => {
      void cache.invalidateQueries({ queryKey: ['rooms', gameId] });
      void cache.invalidateQueries({ queryKey: ['games'] });
      openRoom(room);
    },
    onError: (error) => {
      console.error(`%c[NuVaro][rooms] createRoom failed (gameId=${gameId})`, logStyle, error);
      showFailure(error, 'خطا در ساخت روم');
    },
  });
  const join = useMutation({
    mutationFn: (roomId: string) => postRoomJoin(roomId, sessionStore.getState().token ?? ''),
    onSuccess: openRoom,
    onError: (error) => {
      console.error('%c[NuVaro][rooms] joinRoom failed', logStyle, error);
      showFailure(error, 'خطا در ورود به روم');
    },
  });
  return { create, join };
}
