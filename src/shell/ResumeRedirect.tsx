import { useEffect, useState } from 'react';
import { Navigate } from 'react-router';
import { useStore } from 'zustand';
import { blurActiveElement } from '#core/blurActiveElement.ts';
import { activeGameStore, clearActiveGame } from '#core/match/activeGameStore.ts';
import { clearPendingRoomLeave, isPendingRoomLeave } from '#core/pendingRoomLeave.ts';
import { getRoomsCurrentMembership } from '#core/rest/rooms.ts';
import { sessionStore } from '#core/session/store.ts';

async function findPlace(token: string): Promise<string> {
  try {
    const membership = await getRoomsCurrentMembership(token);
    if (!membership?.roomId) {
      clearPendingRoomLeave();
      clearActiveGame();
      return '/games';
    }
    const { roomId, roomStatus } = membership;
    if (isPendingRoomLeave(roomId)) return '/games';
    return roomStatus === 'in_game' ? `/rooms/${roomId}/game` : `/rooms/${roomId}`;
  } catch {
    const { activeGame } = activeGameStore.getState();
    return activeGame ? `/rooms/${activeGame.roomId}/game` : '/games';
  }
}

/** For a URL without a page: redirects to the match, the lobby or the home page. */
export function ResumeRedirect() {
  const { status, token } = useStore(sessionStore);
  const [target, setTarget] = useState<string | null>(null);

  useEffect(() => {
    if (status === 'idle' || status === 'loading') return;
    let isCurrent = true;
    const place = status === 'authenticated' && token ? findPlace(token) : Promise.resolve('/games');
    place.then((path) => {
      // The user may have gone on already: this page stays mounted while the code of the next one loads.
      if (!isCurrent || location.pathname !== '/') return;
      if (path.endsWith('/game')) blurActiveElement();
      setTarget(path);
    });
    return () => {
      isCurrent = false;
    };
  }, [status, token]);

  return target && <Navigate to={target} replace />;
}
