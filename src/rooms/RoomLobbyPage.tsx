import { pageOnDemand } from '#ui/onDemand.tsx';
import { useRoomVisitor } from './visit/useRoomVisitor.ts';

const Lobby = pageOnDemand(() => import('./lobby/Lobby.tsx').then((module) => module.Lobby));

/** Page where a room's members wait for a match. */
export function RoomLobbyPage() {
  const visitor = useRoomVisitor();
  return visitor && <Lobby key={`${visitor.roomId} ${visitor.userId}`} {...visitor} />;
}
