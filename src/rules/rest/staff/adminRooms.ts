import type {
  AdminRoomRecord,
  BulkDeleteResult,
  ModeratedDirectMessage,
  ModeratedPage,
  ModeratedRoomMessage,
  RoomChatSummary,
  UserChatPair,
} from '../../records/staffRooms.ts';

/** `before` is the `createdAt` of the oldest message that the client has. */
export interface PageQuery {
  before?: string;
  limit?: number;
}

export interface AdminRoomRoutes {
  '/admin/rooms': { GET: { query: { etag?: string }; answer: AdminRoomRecord[] } };
  '/admin/rooms/:roomId': { DELETE: { answer: object } };
  '/admin/rooms/:roomId/messages': {
    GET: { query: PageQuery; answer: ModeratedPage<ModeratedRoomMessage> };
    DELETE: { answer: object };
  };
  '/admin/room-chats': { GET: { answer: RoomChatSummary[] } };
  /** Deletes the chats of rooms with fewer messages than the threshold. */
  '/admin/room-chats/bulk-delete': { POST: { body: { messageThreshold: number }; answer: BulkDeleteResult } };
  /** The latest that fit. `search` is part of a name or handle. */
  '/admin/user-chats': { GET: { query: { search?: string; unseenOnly?: '1' }; answer: UserChatPair[] } };
  '/admin/user-chats/:userA/:userB/messages': {
    GET: { query: PageQuery; answer: ModeratedPage<ModeratedDirectMessage> };
  };
  '/admin/user-chats/:userA/:userB/messages/admin-seen': { POST: { answer: object } };
}
