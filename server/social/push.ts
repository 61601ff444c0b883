import type { ServerContext } from '../context.ts';
import type { PushPayload } from '../outside/push.ts';

/** Reaches the browsers of a user who has no page open. Nobody waits for it. */
export function pushToUser(
  { outside, presence, store }: ServerContext,
  userId: string,
  payload: PushPayload,
) {
  if (presence.isConnected(userId)) return;
  for (const subscription of store.pushSubscriptions.find('user', userId)) {
    if (store.sessions.get(subscription.sessionId)?.ended !== null) {
      store.pushSubscriptions.delete(subscription.id);
      continue;
    }
    outside.sendPush(subscription, payload).then(
      (outcome) => {
        if (outcome === 'gone') store.pushSubscriptions.delete(subscription.id);
      },
      (error) => console.error('[push] not delivered:', error instanceof Error ? error.message : error),
    );
  }
}
