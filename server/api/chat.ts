/*
 * Registers the routes for direct messages and for the staff's support inbox. A conversation route
 * first opens the conversation from the caller, the friend id and the wish to speak as support,
 * then passes it on to be read or changed. Sending and editing share one message limit per user.
 */
import { z } from 'zod';
import { nameMaxLength } from '../players/name.ts';
import {
  deleteMessage,
  editMessage,
  openConversation,
  readThread,
  sendMessage,
} from '../social/directChat.ts';
import { createMessageLimit } from '../social/messageLimit.ts';
import { createPolledList } from '../staff/polledList.ts';
import { createSupportRows } from '../staff/supportInbox.ts';
import type { RouteFamily } from './api.ts';

/**
 * A bad value does not fail the request: limit=500, limit=0 and limit=abc all become 20.
 */
const pageSize = z.coerce.number().int().min(1).max(100).catch(20).default(20);
const mode = z.object({ asSupport: z.string().optional() });
const page = mode.extend({ before: z.string().optional(), limit: pageSize });
const newMessage = z.object({
  id: z.uuid().optional(),
  message: z.unknown(),
  asSupport: z.boolean().optional(),
});
const inboxQuery = z.object({ welcomes: z.string().optional() });
const changedMessage = z.object({ message: z.unknown() });

export const chat: RouteFamily = (api, context) => {
  const { now, store } = context;
  // One counter for sending and editing: 100 within 60,000 ms, that is, a minute.
  const countMessage = createMessageLimit(now, 100, 60_000);
  // The sum of the revisions changes when one of the three stores moves on, which marks a list
  // built earlier as outdated.
  const createInbox = (hasWelcomes: boolean) =>
    createPolledList(
      () => store.threads.revision + store.users.revision + store.rooms.revision,
      createSupportRows(context, hasWelcomes),
    );
  const inbox = createInbox(false);
  const fullInbox = createInbox(true);

  // Any non-empty value of welcomes selects the full list, even "0".
  api.staff('GET', '/chat/support/inbox', (call) =>
    (call.query(inboxQuery).welcomes ? fullInbox : inbox).answer(call),
  );
  api.staff('GET', '/chat/support/agent-name', ({ user }) => ({ name: user.agentName }));
  api.staff('PATCH', '/chat/support/agent-name', ({ body, user }) => {
    const { name } = body(z.object({ name: z.string().trim().max(nameMaxLength) }));
    store.users.put({ ...user, agentName: name });
    return { name };
  });

  api.user('GET', '/chat/:friendId', ({ param, query, session, user }) => {
    const { asSupport, before, limit } = query(page);
    const conversation = openConversation(context, { session, user }, param('friendId'), asSupport === '1');
    return readThread(context, conversation, limit, before);
  });
  api.user('POST', '/chat/:friendId/messages', ({ body, param, session, user }) => {
    const { asSupport, id, message } = body(newMessage);
    const conversation = openConversation(context, { session, user }, param('friendId'), asSupport === true);
    // Counted after the conversation has opened, so a refused one costs nothing.
    countMessage(user.id);
    return sendMessage(context, conversation, message, id);
  });
  api.user('PATCH', '/chat/:friendId/messages/:messageId', ({ body, param, query, session, user }) => {
    const isSupport = query(mode).asSupport === '1';
    const conversation = openConversation(context, { session, user }, param('friendId'), isSupport);
    // Runs before the body is read, so an edit with an invalid body still counts.
    countMessage(user.id);
    return editMessage(context, conversation, param('messageId'), body(changedMessage).message);
  });
  api.user('DELETE', '/chat/:friendId/messages/:messageId', ({ param, query, session, user }) => {
    const isSupport = query(mode).asSupport === '1';
    const conversation = openConversation(context, { session, user }, param('friendId'), isSupport);
    return deleteMessage(context, conversation, param('messageId'));
  });
};
