/*
 * Runs a lobby page from the visit to live updates. The store is made once and joined with the
 * visit into a page object, which loading, confirmation and following share. Loading starts at
 * once, because the confirmation needs the room's players; following waits until entry is allowed.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useStore } from 'zustand';
import { getReportsMine } from '#core/rest/reports.ts';
import type { RoomVisitor } from '#core/roomChannel.ts';
import { readSessionToken } from '#core/session/store.ts';
import { isMember } from '../visit/roomVisit.ts';
import { useRoomVisit } from '../visit/useRoomVisit.ts';
import { loadLobby } from './loadLobby.ts';
import { followLobby } from './lobbyMessages.ts';
import { createLobbyStore, type LobbyPage } from './lobbyPage.ts';

/** Asks for confirmation before the user joins a room with a player whom he has reported; not needed for members. */
function useEntryConfirmation({ store, userId }: LobbyPage) {
  const room = useStore(store, (lobby) => lobby.room);
  const [isOpened, setIsOpened] = useState(false);
  const isIn = room !== null && isMember(room, userId);
  const reports = useQuery({
    queryKey: ['reports', 'mine'],
    queryFn: () => getReportsMine(readSessionToken()),
    enabled: room !== null && !isIn && !isOpened,
    staleTime: 60_000,
    retry: false,
  });
  const reported = reports.data?.reportedUserIds ?? [];
  const meetsReported = room?.players.some((player) => reported.includes(player.userUuid)) ?? false;
  // While the reports load, the user is neither let in nor asked. A failed request ends the wait
  // with an empty list, so he enters without a question.
  const isAllowed = room !== null && (isIn || isOpened || (!reports.isPending && !meetsReported));
  // Makes the permission last: a reported player who arrives later does not interrupt the stay.
  if (isAllowed && !isOpened) setIsOpened(true);
  return { isAllowed, isAsked: !isAllowed && meetsReported, open: () => setIsOpened(true) };
}

/** Loads the room, joins it and keeps it up to date. */
export function useLobby(visitor: RoomVisitor) {
  const { visit, isRoomUnavailable } = useRoomVisit(visitor);
  // Runs on the first render only. A known room that is not waiting is left out, and the store
  // starts empty.
  const [store] = useState(() =>
    createLobbyStore(visit.knownRoom?.status === 'waiting' ? visit.knownRoom : null),
  );
  // Both effects depend on this object; a new one on each render would load the room again and
  // again.
  const page = useMemo<LobbyPage>(() => ({ ...visit, store }), [visit, store]);
  const entry = useEntryConfirmation(page);

  useEffect(() => loadLobby(page), [page]);
  const isFollowing = entry.isAllowed && !isRoomUnavailable;
  useEffect(() => (isFollowing ? followLobby(page) : undefined), [page, isFollowing]);

  return { page, entry, isRoomUnavailable };
}
