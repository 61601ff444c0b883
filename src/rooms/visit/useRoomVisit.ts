/*
 * Gathers what a room's pages need into one memoized `visit`: the ids and token, the membership
 * functions of the watcher, navigation, and a refresh after a game. A room handed over in the
 * location state is read at the first render and kept as `knownRoom`. When the page goes away, an
 * effect cleanup decides whether the game assets can go too.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import type { RoomVisitor } from '#core/roomChannel.ts';
import { sessionStore } from '#core/session/store.ts';
import { releaseGameAssets } from '#features/game/gameAssets.ts';
import type { RoomRecord } from '#rules/records/room.ts';
import { isRoomShown, type RoomVisit } from './roomVisit.ts';
import { useRoomMembershipWatcher } from './useRoomMembershipWatcher.ts';

/** The room that the previous page passed in the location state. */
function readKnownRoom(locationState: { room?: RoomRecord } | null, roomId: string): RoomRecord | null {
  const room = locationState?.room;
  // State that belongs to another room is ignored: room "a" in the state with "b" as `roomId`
  // gives null.
  return room?.id === roomId ? room : null;
}

/** Shared logic of a room's lobby and match page. */
export function useRoomVisit({ roomId, token, userId }: RoomVisitor) {
  const { isRoomUnavailable, rememberMembership, returnToRoomList, wasRoomMember } = useRoomMembershipWatcher(
    { roomId, userId },
  );
  const navigate = useNavigate();
  const queryClient = useQueryClient();
  const location = useLocation();
  const [knownRoom] = useState(() => readKnownRoom(location.state, roomId));
  const visit = useMemo<RoomVisit>(
    () => ({
      roomId,
      token,
      userId,
      knownRoom,
      rememberMembership,
      returnToRoomList,
      wasRoomMember,
      // By default the new page replaces the history entry, so Back skips the page just left.
      goTo: (path, { replace = true, room } = {}) =>
        navigate(path, { replace, state: room && { room, roomGameId: room.gameId } }),
      refreshResults: () => {
        void queryClient.invalidateQueries({ queryKey: ['recent-game-results'] });
        // The shell refreshes the user within a minute anyway.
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
      knownRoom,
      rememberMembership,
      returnToRoomList,
      wasRoomMember,
      navigate,
      queryClient,
    ],
  );
  // The lobby and the match page share what they have decoded.
  useEffect(
    () => () => {
      // The cleanup keeps the `roomId` of its own render, so after a change of room it asks about
      // the old one.
      if (!isRoomShown(roomId)) releaseGameAssets();
    },
    [roomId],
  );
  return { visit, isRoomUnavailable };
}
