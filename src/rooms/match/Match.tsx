import type { RoomVisitor } from '../visit/roomVisit.ts';
import { useRoomVisit } from '../visit/useRoomVisit.ts';
import { MatchScreen } from './MatchScreen.tsx';

/** Nothing is shown any more once the user is out of the room. */
export function Match(visitor: RoomVisitor) {
  const { visit, isRoomUnavailable } = useRoomVisit(visitor);
  return isRoomUnavailable ? null : <MatchScreen visit={visit} />;
}
