import type { UserId } from '../records/ids.ts';
import type { GameCapacity, RoomListItem, RoomMembership, RoomRecord } from '../records/room.ts';
import type { VipRoomItem } from '../records/staffRooms.ts';

export interface GameRoomsAnswer {
  rooms: RoomListItem[];
  capacity: GameCapacity | null;
}

export interface RoomRoutes {
  '/games/:gameId/rooms': {
    /** Without `includeCapacity` the response is only the list. */
    GET: { query: { includeCapacity?: 'true' }; answer: GameRoomsAnswer | RoomListItem[] };
    /** `requestId`: chosen by the client, so that a repeated request opens no second room. */
    POST: { body: { requestId?: string }; answer: RoomRecord };
  };
  /** Null while the user is in no room. */
  '/rooms/current-membership': { GET: { answer: RoomMembership | null } };
  '/rooms/vip-access': { GET: { answer: VipRoomItem[] } };
  '/rooms/:roomId': { GET: { answer: RoomRecord } };
  '/rooms/:roomId/join': { POST: { answer: RoomRecord } };
  '/rooms/:roomId/invitations': { POST: { body: { userId: UserId }; answer: object } };
}
