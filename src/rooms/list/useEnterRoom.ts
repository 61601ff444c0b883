/*
 * Runs the two ways into a room, both of which end in `openRoom`. The mutations share one key, so
 * `isFree` sees either of them and a tap during one starts neither.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { appTutorialStore } from '#core/appTutorial/store.ts';
import { createId } from '#core/messages/createId.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { postGameRooms, postRoomJoin } from '#core/rest/rooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import { useOpenRoom } from '../useOpenRoom.ts';
import { untilAnswered } from '../visit/untilAnswered.ts';

const mutationKey = ['enter-room'];
const logStyle = 'color:#ef4444;font-weight:bold';

/** Creates or joins a room from a game's rooms list. */
export function useEnterRoom(gameId: string) {
  const openRoom = useOpenRoom();
  const cache = useQueryClient();

  const create = useMutation({
    mutationKey,
    mutationFn: () => {
      // Made outside the callback, so repeated calls of it within one creation send the same id.
      const requestId = createId();
      return untilAnswered(() => postGameRooms(gameId, requestId, readSessionToken()));
    },
    onSuccess: (room) => {
      // `void` lets the room open without waiting for the lists. Keys match by their beginning, so
      // `['games']` covers both the normal and the VIP list.
      void cache.invalidateQueries({ queryKey: ['rooms', gameId] });
      void cache.invalidateQueries({ queryKey: ['games'] });
      openRoom(room);
    },
    onError: (error) => {
      console.error(`%c[NuVaro][rooms] createRoom failed (gameId=${gameId})`, logStyle, error);
      // Set only when creation fails; a failed join leaves the tutorial store alone.
      appTutorialStore.getState().setGivenWay(true);
      showFailure(error, 'خطا در ساخت روم');
    },
  });
  const join = useMutation({
    mutationKey,
    mutationFn: (roomId: string) => untilAnswered(() => postRoomJoin(roomId, readSessionToken())),
    onSuccess: openRoom,
    onError: (error) => {
      console.error('%c[NuVaro][rooms] joinRoom failed', logStyle, error);
      showFailure(error, 'خطا در ورود به روم');
    },
  });
  /** A second tap can arrive before the next render disables the buttons. */
  const isFree = () => cache.isMutating({ mutationKey }) === 0;
  return {
    create: () => isFree() && create.mutate(),
    isCreating: create.isPending,
    join: (roomId: string) => isFree() && join.mutate(roomId),
    isJoining: join.isPending,
  };
}
