import { useParams } from 'react-router';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import type { RoomVisitor } from '#core/roomChannel.ts';
import { sessionStore } from '#core/session/store.ts';

/** The signed-in user and the room id of the URL; null when either is missing. */
export function useRoomVisitor(): RoomVisitor | null {
  const { roomId } = useParams();
  const { token, userId } = useStore(
    sessionStore,
    useShallow((session) => ({ token: session.token, userId: session.user?.id })),
  );
  return roomId && token && userId ? { roomId, token, userId } : null;
}
