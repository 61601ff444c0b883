/*
 * Subscribes the browser to web push and hands the subscription to the server. One entry point may
 * ask for permission and then continues into the other, which never asks and can be called on its
 * own. That one registers the service worker, fetches the server's public key, keeps or replaces
 * the held subscription and posts it. Errors in these steps are logged and returned as false.
 */
import { getPushVapidPublicKey, postPushWebSubscription } from '../rest/push.ts';
import { isWebPushSupported, SERVICE_WORKER_PATH } from '../wrapper/pushSignOut.ts';

async function registerServiceWorker(): Promise<ServiceWorkerRegistration> {
  await navigator.serviceWorker.register(SERVICE_WORKER_PATH);
  // `register` can resolve before the worker is active, and subscribing needs an active one.
  return navigator.serviceWorker.ready;
}

const readBase64Url = (text: string) =>
  Uint8Array.from(atob(text.replaceAll('-', '+').replaceAll('_', '/')), (letter) => letter.charCodeAt(0));

const isForKey = ({ options }: PushSubscription, key: Uint8Array) => {
  // A subscription without a key gives an empty array, which matches no real key.
  const held = new Uint8Array(options.applicationServerKey ?? []);
  return held.length === key.length && held.every((byte, index) => byte === key[index]);
};

/** Replaces a subscription with an earlier key of the server, which would never receive a message. */
async function subscribe(manager: PushManager, key: Uint8Array<ArrayBuffer>): Promise<PushSubscription> {
  const held = await manager.getSubscription();
  if (held && isForKey(held, key)) return held;
  // Browsers refuse to subscribe with a different key while the earlier subscription exists, so it
  // has to go first.
  await held?.unsubscribe();
  return manager.subscribe({ userVisibleOnly: true, applicationServerKey: key });
}

/** Sends this browser's push subscription to the server. Repeated at every sign-in. */
export async function ensureWebPushSubscribed(token: string): Promise<boolean> {
  if (!isWebPushSupported() || Notification.permission !== 'granted') return false;
  try {
    const { pushManager } = await registerServiceWorker();
    const { publicKey } = await getPushVapidPublicKey(token);
    if (!publicKey) {
      console.warn('[web-push] VAPID public key is not configured on the server');
      return false;
    }
    const { endpoint, keys } = (await subscribe(pushManager, readBase64Url(publicKey))).toJSON();
    if (!endpoint || !keys?.p256dh || !keys.auth) return false;
    await postPushWebSubscription(token, { endpoint, keys: { p256dh: keys.p256dh, auth: keys.auth } });
    return true;
  } catch (error) {
    console.error('[web-push] subscribe failed', error);
    return false;
  }
}

type WebPushOutcome = 'unsupported' | 'failed' | 'denied' | 'subscribed';

/** Call it in a user gesture: browsers ask for permission only then. */
export async function requestWebPushPermissionAndSubscribe(token: string): Promise<WebPushOutcome> {
  if (!isWebPushSupported()) return 'unsupported';
  try {
    if (Notification.permission === 'default') await Notification.requestPermission();
  } catch {
    return 'failed';
  }
  // Read again after the question: closing it without an answer leaves "default", which is
  // reported as denied too.
  if (Notification.permission !== 'granted') return 'denied';
  return (await ensureWebPushSubscribed(token)) ? 'subscribed' : 'failed';
}
