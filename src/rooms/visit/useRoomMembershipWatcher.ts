import { useCallback, useEffect, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { activeGameStore, clearActiveGame } from '#core/match/activeGameStore.ts';
import { clearMatch, matchSyncStore } from '#core/match/matchSyncStore.ts';
import { readRoomReturn, writeRoomReturn } from '#core/match/roomReturn.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { isPendingRoomLeave, markPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { ApiError } from '#core/rest/apiError.ts';
import { getRoom } from '#core/rest/rooms.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';

/** For a member who lost his seat while the server could not reach him. */
export const absenceNotice = 'مدتی آنلاین نبودید و از اتاق خارج شدید.';
const noticeMs = 6000;

function readRoomGameId(locationState: unknown): string | undefined {
  const isRecord = typeof locationState === 'object' && locationState !== null;
  const gameId = isRecord && 'roomGameId' in locationState ? locationState.roomGameId : undefined;
  return typeof gameId === 'string' ? gameId : undefined;
}

/** Removes the stored data of a room that the user has left. */
function dropRoom(roomId: string) {
  // Ignores late messages of the room.
  markPendingRoomLeave(roomId);
  if (activeGameStore.getState().activeGame?.roomId === roomId) clearActiveGame();
  if (matchSyncStore.getState().roomId === roomId) clearMatch();
}

interface WatchedRoom {
  roomId: string | undefined;
  userId: UserId | undefined;
}

/** Checks whether the user is a member of this page's room, and leaves the page if not. */
export function useRoomMembershipWatcher({ roomId, userId }: WatchedRoom) {
  const { key: entryKey, state: locationState } = useLocation();
  const navigate = useNavigate();
  const roomGameId = readRoomGameId(locationState);
  const [unavailableRoom, setUnavailableRoom] = useState<string | null>(null);
  const leftRoom = useRef<string | null>(null);
  const [firstEntry] = useState(readRoomReturn);
  const entry = useRef(firstEntry);

  const rememberMembership = useCallback(
    (gameId: string) => {
      if (!roomId || leftRoom.current === roomId) return;
      const known = entry.current;
      if (known?.roomId === roomId && known.gameId === gameId && known.entryKey === entryKey) return;
      entry.current = { roomId, gameId, entryKey };
      writeRoomReturn(entry.current);
    },
    [roomId, entryKey],
  );

  const returnToRoomList = useCallback(
    (gameId?: string, notice?: string) => {
      if (!roomId || leftRoom.current === roomId) return;
      const isInMatch = activeGameStore.getState().activeGame?.roomId === roomId;
      // The record is missing when the user himself has left the room. The server tells about a lost match.
      if (notice && !isInMatch && readRoomReturn()?.roomId === roomId) showToast(notice, 'info', noticeMs);
      leftRoom.current = roomId;
      setUnavailableRoom(roomId);
      dropRoom(roomId);
      const known = entry.current?.roomId === roomId ? entry.current.gameId : undefined;
      const target = gameId ?? roomGameId ?? known;
      navigate(target ? `/games/${target}/rooms` : '/games', { replace: true });
    },
    [roomId, roomGameId, navigate],
  );

  /** True when the user entered the room on this visit of the page, and not by a link. */
  const wasRoomMember = useCallback(
    () =>
      roomGameId !== undefined || (entry.current?.roomId === roomId && entry.current?.entryKey === entryKey),
    [roomId, roomGameId, entryKey],
  );

  useEffect(() => {
    if (!roomId || !userId) return;
    let isWatching = true;
    let isChecking = false;
    const isOver = () => !isWatching || isPendingRoomLeave(roomId);
    // Many phones suspend hidden pages, so the user may have been removed without a message.
    const check = async () => {
      if (document.hidden || isChecking || isOver() || !wasRoomMember() || leftRoom.current === roomId)
        return;
      isChecking = true;
      try {
        const room = await getRoom(roomId, readSessionToken());
        const isMember = room.players.some((player) => player.userUuid === userId);
        if (!isMember && !isOver()) returnToRoomList(room.gameId, absenceNotice);
      } catch (error) {
        if (error instanceof ApiError && error.statusCode === 404 && !isOver())
          returnToRoomList(undefined, absenceNotice);
      } finally {
        isChecking = false;
      }
    };
    document.addEventListener('visibilitychange', check);
    return () => {
      isWatching = false;
      document.removeEventListener('visibilitychange', check);
    };
  }, [roomId, userId, wasRoomMember, returnToRoomList]);

  return {
    isRoomUnavailable: roomId !== undefined && unavailableRoom === roomId,
    rememberMembership,
    returnToRoomList,
    wasRoomMember,
  };
}
