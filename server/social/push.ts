/*
 * Sends a payload to the stored subscriptions of a user who is not connected, and deletes those
 * whose session has ended or is missing, or that the push service reports as gone.
 */
import type { UserId } from '#rules/records/ids.ts';
import type { ServerContext } from '../context.ts';
import type { PushPayload } from '../outside/push.ts';
import type { PushSubscription } from '../store/accounts.ts';

async function push({ outside, store }: ServerContext, subscription: PushSubscription, payload: PushPayload) {
  try {
    const outcome = await outside.sendPush(subscription, payload);
    if (outcome === 'gone') store.pushSubscriptions.delete(subscription.id);
  } catch (error) {
    // The subscription stays after an error, so a later message tries it again. Nobody awaits this
    // promise, so an error must end here.
    console.error('[push] not delivered:', error instanceof Error ? error.message : error);
  }
}

/** Sends a push message to a user who has no page open. Runs in the background. */
export function pushToUser(context: ServerContext, userId: UserId, payload: PushPayload) {
  const { presence, store } = context;
  if (presence.isConnected(userId)) return;
  for (const subscription of store.pushSubscriptions.find('user', userId)) {
    const hasSession = store.sessions.get(subscription.sessionId)?.ended === null;
    if (hasSession) void push(context, subscription, payload);
    else store.pushSubscriptions.delete(subscription.id);
  }
}
