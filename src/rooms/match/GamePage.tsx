/*
 * Takes the room from the route and the user from the session, and draws the on-demand match
 * screen once all three values are known and the room is available.
 */
import { useParams } from 'react-router';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { useBlurActiveElementOnIosMount } from '#core/blurActiveElement.ts';
import { sessionStore } from '#core/session/store.ts';
import { pageOnDemand } from '#ui/onDemand.tsx';
import { useRoomMembershipWatcher } from './useRoomMembershipWatcher.ts';

const MatchScreen = pageOnDemand(() => import('./MatchScreen.tsx').then((module) => module.MatchScreen));

/** Where a room's match is played. */
export function GamePage() {
  const { roomId } = useParams();
  const { token, userId } = useStore(
    sessionStore,
    useShallow((session) => ({ token: session.token, userId: session.user?.id })),
  );
  // Runs before the early returns, as hooks must be called in the same order on every render, so
  // it may get undefined values.
  const watcher = useRoomMembershipWatcher({ roomId, token, userId });
  useBlurActiveElementOnIosMount();

  if (!roomId || !token || !userId) {
    return (
      <p className="m-4 rounded-2xl bg-ember p-5 text-center font-bold text-white">Missing game session.</p>
    );
  }
  if (watcher.isRoomUnavailable) return null;
  // The key gives another room a fresh screen without the old one's local state.
  return <MatchScreen key={roomId} roomId={roomId} token={token} userId={userId} watcher={watcher} />;
}
