import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { blurActiveElement } from '#core/blurActiveElement.ts';
import { getSocket } from '#core/channel.ts';
import { clearPendingRoomLeave, isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { getRoomsCurrentMembership } from '#core/rest/rooms.ts';
import { useLiveSessionToken } from '#core/session/sessionHooks.ts';
import { socketEvents } from '#rules/socketEvents.ts';

/** Redirects a player to his running match from any other page. */
export function useRunningGame(isPaused: boolean) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const token = useLiveSessionToken();

  const returnToGame = useEffectEvent((roomId: string, gameId: string) => {
    const target = `/rooms/${roomId}/game`;
    // The match page may still be loading.
    if (location.pathname === target) return;
    console.warn(
      `%c[NuVaro][membership-sync] redirecting ${pathname} → ${target}`,
      'color:#f59e0b;font-weight:bold',
      { roomId, gameId },
    );
    blurActiveElement();
    navigate(target, { replace: true, state: { roomGameId: gameId } });
  });

  useEffect(() => {
    if (!token || isPaused) return;
    let isCurrent = true;
    const check = async () => {
      try {
        const membership = await getRoomsCurrentMembership(token);
        if (!membership?.roomId) {
          clearPendingRoomLeave();
          return;
        }
        const { roomId, roomStatus, gameId } = membership;
        // On his way to another page, which asks again, the match may have ended since this answer.
        const isOnPage = isCurrent && location.pathname === pathname;
        if (!isOnPage || roomStatus !== 'in_game' || isPendingRoomLeave(roomId)) return;
        returnToGame(roomId, gameId);
      } catch (error) {
        console.error('%c[NuVaro][membership-sync] failed', 'color:#ef4444;font-weight:bold', error);
      }
    };
    check();
    // A match can start while its player looks at another page. His other tabs stay where they are.
    const checkShownPage = () => {
      if (!document.hidden) void check();
    };
    const socket = getSocket(token);
    socket.on(socketEvents.roomGameStarted, checkShownPage);
    return () => {
      isCurrent = false;
      socket.off(socketEvents.roomGameStarted, checkShownPage);
    };
  }, [token, isPaused, pathname]);
}
