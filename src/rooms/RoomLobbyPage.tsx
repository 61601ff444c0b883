import { useParams } from 'react-router';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { sessionStore } from '#core/session/store.ts';
import { pageOnDemand } from '#ui/onDemand.tsx';

const Lobby = pageOnDemand(() => import('./lobby/Lobby.tsx').then((module) => module.Lobby));

export function RoomLobbyPage() {
  const { roomId } = useParams();
  const { token, userId } = useStore(
    sessionStore,
    useShallow((session) => ({ token: session.token, userId: session.user?.id })),
  );
  if (!roomId || !token || !userId) return null;
  return <Lobby key={`${roomId} ${userId}`} roomId={roomId} token={token} userId={userId} />;
}
