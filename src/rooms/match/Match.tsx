import type { RoomVisitor } from '#core/roomChannel.ts';
import { useRoomVisit } from '../visit/useRoomVisit.ts';
import { MatchScreen } from './MatchScreen.tsx';

/** Renders nothing once the user has left the room. */
export function Match(visitor: RoomVisitor) {
  const { visit, isRoomUnavailable } = useRoomVisit(visitor);
  return isRoomUnavailable ? null : <MatchScreen visit={visit} />;
}
