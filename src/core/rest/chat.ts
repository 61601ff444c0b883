import type { UserId } from '#rules/records/ids.ts';
import { isUnanswered } from './apiError.ts';
import { callApi } from './client.ts';

/** Staff can write and read as the support account. */
interface ChatOptions {
  asSupport?: boolean;
}

const supportQuery = ({ asSupport }: ChatOptions) => ({ asSupport: asSupport ? ('1' as const) : undefined });

/** One page of a conversation; without `before` the newest messages. */
export const getChat = (
  token: string,
  friendId: UserId,
  options: ChatOptions & { before?: string; limit?: number } = {},
) => {
  const { before, limit } = options;
  const query = { before, limit, ...supportQuery(options) };
  return callApi('GET', '/chat/:friendId', { token, params: { friendId }, query });
};

/** Undefined on pages without HTTPS, except those of loopback hosts. */
export const createMessageId = (): string | undefined => crypto.randomUUID?.();

/** `id` lets the server recognise a message whose first answer was lost, so it is sent again at once. */
export async function postChatMessages(
  token: string,
  friendId: UserId,
  message: string,
  { asSupport, id = createMessageId() }: ChatOptions & { id?: string } = {},
) {
  const post = () =>
    callApi('POST', '/chat/:friendId/messages', {
      token,
      params: { friendId },
      body: { id, message, asSupport: asSupport || undefined },
    });
  try {
    return await post();
  } catch (error) {
    if (!id || !isUnanswered(error)) throw error;
    return post();
  }
}

export const patchChatMessage = (
  token: string,
  friendId: UserId,
  messageId: string,
  message: string,
  options: ChatOptions = {},
) =>
  callApi('PATCH', '/chat/:friendId/messages/:messageId', {
    token,
    params: { friendId, messageId },
    query: supportQuery(options),
    body: { message },
  });

export const deleteChatMessage = (
  token: string,
  friendId: UserId,
  messageId: string,
  options: ChatOptions = {},
) =>
  callApi('DELETE', '/chat/:friendId/messages/:messageId', {
    token,
    params: { friendId, messageId },
    query: supportQuery(options),
  });

export const getChatSupportInbox = (token: string, hasWelcomes = false) =>
  callApi('GET', '/chat/support/inbox', { token, query: { welcomes: hasWelcomes ? '1' : undefined } });

export const getChatSupportAgentName = (token: string) =>
  callApi('GET', '/chat/support/agent-name', { token });

export const patchChatSupportAgentName = (token: string, name: string) =>
  callApi('PATCH', '/chat/support/agent-name', { token, body: { name } });
