/*
 * Reads the server's push key and adds or removes a web push subscription, which is identified by
 * its endpoint alone on removal.
 */
import type { WebPushSubscriptionRecord } from '#rules/records/account.ts';
import { callApi } from './client.ts';

/** An empty key means that push is disabled. */
export const getPushVapidPublicKey = (token: string) => callApi('GET', '/push/vapid-public-key', { token });

/**
 * Copies the named fields, so anything else the record carries is not sent.
 */
export const postPushWebSubscription = (token: string, { endpoint, keys }: WebPushSubscriptionRecord) =>
  callApi('POST', '/push/web-subscription', {
    token,
    body: { endpoint, keys: { p256dh: keys.p256dh, auth: keys.auth } },
  });

export const deletePushWebSubscription = (token: string, endpoint: string) =>
  callApi('DELETE', '/push/web-subscription', { token, body: { endpoint } });
