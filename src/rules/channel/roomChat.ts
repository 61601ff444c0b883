import type { RoomChatMessage } from '../records/social.ts';

interface RoomReference {
  roomId: string;
}

interface MessageReference extends RoomReference {
  messageId: string;
}

export interface RoomChatClientMessages {
  /** `before` is the `createdAt` of the oldest message that the client has. */
  'chat:history-request': RoomReference & { limit: number; before?: string };
  /** `messageId`: chosen by the client, so that a repeated request adds no second message. */
  'chat:send': RoomReference & { message: string; messageId?: string };
  'chat:edit': MessageReference & { message: string };
  'chat:delete': MessageReference;
}

/** The request was handled or refused. */
export interface RoomChatAcknowledgements {
  'chat:history-request': null;
  'chat:send': null;
  'chat:edit': null;
  'chat:delete': null;
}

export interface RoomChatServerMessages {
  /** One page, messages oldest first. */
  'chat:history': RoomReference & { messages: RoomChatMessage[]; hasMore: boolean };
  'chat:new-message': RoomChatMessage;
  'chat:message-updated': RoomChatMessage;
  'chat:message-deleted': RoomReference & { id: string };
  'chat:cleared': RoomReference;
  'chat:error': { message: string };
}
