import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { activeGameStore } from '#core/match/activeGameStore.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { getRoom } from '#core/rest/rooms.ts';
import { sessionStore } from '#core/session/store.ts';
import type { RoomRecord } from '#runtime/rules/records/room.ts';
import { followMatch } from './matchMessages.ts';
import { createMatchPageStore, type MatchPage } from './matchPage.ts';
import { takeRoomMatch } from './roomMatch.ts';
import type { useRoomMembershipWatcher } from './useRoomMembershipWatcher.ts';

export interface MatchVisit {
  roomId: string;
  token: string;
  /** UUID. The record behind it is replaced again and again while a match runs. */
  userId: string;
  watcher: ReturnType<typeof useRoomMembershipWatcher>;
}

/** Brings the room's match onto the page and keeps it there. */
export function useMatchPage({ roomId, token, userId, watcher }: MatchVisit): MatchPage {
  const { rememberMembership, returnToRoomList } = watcher;
  const navigate = useNavigate();
  const queryClient = useQueryClient();
  const [store] = useState(() => createMatchPageStore(roomId));
  const page = useMemo<MatchPage>(
    () => ({
      roomId,
      token,
      userId,
      store,
      rememberMembership,
      returnToRoomList,
      goTo: (path) => navigate(path, { replace: true }),
      refreshResults: () => {
        queryClient.invalidateQueries({ queryKey: ['recent-game-results'] });
        // The shell asks again within a minute.
        sessionStore
          .getState()
          .refreshCurrentUser()
          .catch(() => {});
      },
    }),
    [roomId, token, userId, store, rememberMembership, returnToRoomList, navigate, queryClient],
  );

  useEffect(() => followMatch(page), [page]);

  const knownRoomId = useStore(activeGameStore, ({ activeGame }) => activeGame?.roomId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a match that came or went is worth a look at the room
  useEffect(() => {
    let isCurrent = true;
    const isWanted = () => isCurrent && !isPendingRoomLeave(roomId);
    const take = (room: RoomRecord) => {
      if (isWanted()) takeRoomMatch(page, room);
    };
    const fail = (error: unknown) => {
      if (!isWanted()) return;
      if (error instanceof ApiError && error.statusCode === 404) page.returnToRoomList();
      else showToast((error instanceof Error && error.message) || 'بارگذاری اتاق بازی انجام نشد');
    };
    getRoom(roomId, token).then(take).catch(fail);
    return () => {
      isCurrent = false;
    };
  }, [page, knownRoomId]);

  return page;
}
