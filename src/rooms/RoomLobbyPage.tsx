import { useParams } from 'react-router';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { sessionStore } from '#core/session/store.ts';
import { Lobby } from './lobby/Lobby.tsx';

export function RoomLobbyPage() {
  const { roomId } = useParams();
  const { token, userId } = useStore(
    sessionStore,
    useShallow((session) => ({ token: session.token, userId: session.user?.id })),
  );
  if (!roomId || !token || !userId) return null;
  return <Lobby key={`${roomId} ${userId}`} roomId={roomId} token={token} userId={userId} />;
}
