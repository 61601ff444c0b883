import { Agent, type AgentOptions } from 'node:https';
import { generateVAPIDKeys, sendNotification, WebPushError } from 'web-push';
import type { UserId } from '#rules/records/ids.ts';
import type { PushSubscription } from '../store/accounts.ts';
import type { Store } from '../store.ts';
import { lookupPublic } from './publicAddress.ts';

/** Content of a notification, as the page's service worker reads it. */
export interface PushPayload {
  type: 'direct-message' | 'staff-new-member';
  title: string;
  body: string;
  /** UUID of a direct message's sender. */
  friendId?: UserId;
  /** A later notification with the same tag replaces this one. */
  tag: string;
}

/** "gone" when the browser has ended the subscription. */
export type SendPush = (subscription: PushSubscription, payload: PushPayload) => Promise<'sent' | 'gone'>;

const dayInSeconds = 86_400;
/** More than any notification shows; push services refuse messages above 4 KB. */
const bodyMaxLength = 300;

const shorten = (text: string) => {
  const letters = Array.from(text);
  return letters.length > bodyMaxLength ? `${letters.slice(0, bodyMaxLength - 1).join('')}…` : text;
};

function keysOf(store: Store) {
  const known = store.pushKeys.get('vapid');
  return known ?? store.pushKeys.put({ id: 'vapid', ...generateVAPIDKeys() });
}

/** Sends through the browser makers' push services, signed with a key pair from the first start. */
export function createPush(
  store: Store,
  connection: AgentOptions = { lookup: lookupPublic },
): { publicKey: string; send: SendPush } {
  const { privateKey, publicKey } = keysOf(store);
  const agent = new Agent(connection);
  const vapidDetails = { subject: 'mailto:push@nuvaro.invalid', publicKey, privateKey };
  return {
    publicKey,
    async send({ id, keys }, payload) {
      try {
        const options = { agent, vapidDetails, TTL: dayInSeconds, timeout: 10_000 };
        const text = JSON.stringify({ ...payload, body: shorten(payload.body) });
        await sendNotification({ endpoint: id, keys }, text, options);
        return 'sent';
      } catch (error) {
        if (error instanceof WebPushError && [404, 410].includes(error.statusCode)) return 'gone';
        throw error;
      }
    },
  };
}
