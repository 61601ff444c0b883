import type { DirectChatThread, DirectMessage, SupportThread } from '#runtime/rules/records/social.ts';
import { callApi } from './client.ts';
import { apiPath, withQuery } from './path.ts';

/** Staff may speak as the support account. */
interface ChatOptions {
  asSupport?: boolean;
}

const supportQuery = ({ asSupport }: ChatOptions) => ({ asSupport: asSupport ? 1 : undefined });

/** One page of a conversation, the newest messages without `before`. */
export const getChat = (
  token: string,
  friendId: string,
  options: ChatOptions & { before?: string; limit?: number } = {},
) => {
  const { before, limit } = options;
  const path = withQuery(apiPath`/chat/${friendId}`, { before, limit, ...supportQuery(options) });
  return callApi<DirectChatThread>('GET', path, { token });
};

export const postChatMessages = (
  token: string,
  friendId: string,
  message: string,
  options: ChatOptions = {},
) =>
  callApi<DirectMessage>('POST', apiPath`/chat/${friendId}/messages`, {
    token,
    body: { message, asSupport: options.asSupport || undefined },
  });

export const patchChatMessage = (
  token: string,
  friendId: string,
  messageId: string,
  message: string,
  options: ChatOptions = {},
) =>
  callApi<DirectMessage>(
    'PATCH',
    withQuery(apiPath`/chat/${friendId}/messages/${messageId}`, supportQuery(options)),
    { token, body: { message } },
  );

export const deleteChatMessage = (
  token: string,
  friendId: string,
  messageId: string,
  options: ChatOptions = {},
) =>
  callApi<{ id: string }>(
    'DELETE',
    withQuery(apiPath`/chat/${friendId}/messages/${messageId}`, supportQuery(options)),
    { token },
  );

export const getChatSupportInbox = (token: string) =>
  callApi<SupportThread[]>('GET', '/chat/support/inbox', { token });

export const getChatSupportAgentName = (token: string) =>
  callApi<{ name: string }>('GET', '/chat/support/agent-name', { token });

export const patchChatSupportAgentName = (token: string, name: string) =>
  callApi<{ name: string }>('PATCH', '/chat/support/agent-name', { token, body: { name } });
