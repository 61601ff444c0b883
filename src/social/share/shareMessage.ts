import { createMessageId, postChatMessages } from '#core/rest/chat.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Ids of messages that may have arrived although their answer was lost. */
const unanswered = new Map<string, string | undefined>();

/** Sends a message to a friend. Sent again after a failure it keeps its id, so that he never gets it twice. */
export async function shareMessage(friendId: UserId, text: string) {
  const token = readSessionToken();
  const key = [token, friendId, text].join(' ');
  const id = unanswered.get(key) ?? createMessageId();
  unanswered.set(key, id);
  await postChatMessages(token, friendId, text, { id });
  unanswered.delete(key);
}
