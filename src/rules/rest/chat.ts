import type { DirectChatThread, DirectMessage, SupportThread } from '../records/social.ts';

/** Staff can write and read as the support account. */
interface SpeakerQuery {
  asSupport?: '1';
}

export interface ChatRoutes {
  /** `before` is the time of the oldest message that the client has. */
  '/chat/:friendId': {
    GET: { query: SpeakerQuery & { before?: string; limit?: number }; answer: DirectChatThread };
  };
  '/chat/:friendId/messages': {
    /** `id` is the new message's own. With that of a message that has arrived before, nothing new is sent. */
    POST: { body: { id?: string; message: string; asSupport?: true }; answer: DirectMessage };
  };
  '/chat/:friendId/messages/:messageId': {
    PATCH: { query: SpeakerQuery; body: { message: string }; answer: DirectMessage };
    DELETE: { query: SpeakerQuery; answer: { id: string } };
  };
  /**
   * All unread conversations and the latest of the others. Those that hold only the welcome text are left out unless
   * `welcomes` is set.
   */
  '/chat/support/inbox': { GET: { query: { welcomes?: '1' }; answer: SupportThread[] } };
  '/chat/support/agent-name': {
    GET: { answer: { name: string } };
    PATCH: { body: { name: string }; answer: { name: string } };
  };
}
