import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { useStore } from 'zustand';
import { getReportsMine } from '#core/rest/reports.ts';
import { sessionStore } from '#core/session/store.ts';
import { useRoomMembershipWatcher } from '../match/useRoomMembershipWatcher.ts';
import { loadLobby } from './loadLobby.ts';
import { followLobby } from './lobbyMessages.ts';
import { createLobbyStore, isMember, type LobbyPage } from './lobbyPage.ts';

export interface LobbyVisit {
  roomId: string;
  token: string;
  /** UUID. The record behind it is replaced again and again while the lobby is open. */
  userId: string;
}

/** Asks before the user meets somebody whom he has reported; members have met already. */
function useDoor({ store, token, userId }: LobbyPage) {
  const room = useStore(store, (lobby) => lobby.room);
  const [isOpened, setIsOpened] = useState(false);
  const isIn = room !== null && isMember(room, userId);
  const reports = useQuery({
    queryKey: ['reports', 'mine'],
    queryFn: () => getReportsMine(token),
    enabled: room !== null && !isIn && !isOpened,
    staleTime: 60_000,
    retry: false,
  });
  const reported = reports.data?.reportedUserIds ?? [];
  const meetsReported = room?.players.some((player) => reported.includes(player.userUuid)) ?? false;
  const isAllowed = room !== null && (isIn || isOpened || (!reports.isPending && !meetsReported));
  if (isAllowed && !isOpened) setIsOpened(true);
  return { isAllowed, isAsked: !isAllowed && meetsReported, open: () => setIsOpened(true) };
}

/** Loads the room, enters it and keeps it current. */
export function useLobby({ roomId, token, userId }: LobbyVisit) {
  const { isRoomUnavailable, rememberMembership, returnToRoomList, wasRoomMember } = useRoomMembershipWatcher(
    {
      roomId,
      token,
      userId,
    },
  );
  const navigate = useNavigate();
  const queryClient = useQueryClient();
  const [store] = useState(createLobbyStore);
  const page = useMemo<LobbyPage>(
    () => ({
      roomId,
      token,
      userId,
      store,
      rememberMembership,
      returnToRoomList,
      wasRoomMember,
      goTo: (path, options) => navigate(path, options),
      refreshResults: () => {
        void queryClient.invalidateQueries({ queryKey: ['recent-game-results'] });
        // The shell asks again within a minute.
        sessionStore
          .getState()
          .refreshCurrentUser()
          .catch(() => {});
      },
    }),
    [
      roomId,
      token,
      userId,
      store,
      rememberMembership,
      returnToRoomList,
      wasRoomMember,
      navigate,
      queryClient,
    ],
  );
  const door = useDoor(page);

  useEffect(() => loadLobby(page), [page]);
  const isFollowing = door.isAllowed && !isRoomUnavailable;
  useEffect(() => (isFollowing ? followLobby(page) : undefined), [page, isFollowing]);

  return { page, door, isRoomUnavailable };
}
