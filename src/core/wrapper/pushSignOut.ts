import { isIos, isIosBrowser, isNativeShell, isStandalone } from '#runtime/media/platform.ts';
import { deleteAuthCompanionDevice } from '../rest/auth.ts';
import { deletePushWebSubscription } from '../rest/push.ts';
import { getAndroidBridge } from './androidBridge.ts';

export const SERVICE_WORKER_PATH = '/push-worker.js';

export function isWebPushSupported(): boolean {
  if (!globalThis.window || isNativeShell()) return false;
  if (!('Notification' in window && 'serviceWorker' in navigator && 'PushManager' in window)) return false;
  return !isIos() || isStandalone();
}

/** Apple's browsers push only to apps on the home screen. */
export const needsIosInstallForPush = (): boolean => !isNativeShell() && isIosBrowser();

/** Stops web push on this device. Signing out waits for it, so it never fails. */
export async function unsubscribeWebPush(token?: string) {
  if (!isWebPushSupported()) return;
  try {
    const registration = await navigator.serviceWorker.getRegistration(SERVICE_WORKER_PATH);
    const subscription = await registration?.pushManager.getSubscription();
    if (!subscription) return;
    await subscription.unsubscribe().catch(() => false);
    if (token) await deletePushWebSubscription(token, subscription.endpoint);
  } catch {
    // The server drops a subscription that no longer answers.
  }
}

/** Ends the wrapper's own session, through which it hears of messages. Never fails either. */
export async function clearAndroidCompanionSession(token?: string) {
  if (!isNativeShell()) return;
  if (token) await deleteAuthCompanionDevice(token).catch(() => undefined);
  try {
    getAndroidBridge()?.clearCompanionToken?.();
  } catch {
    // The wrapper's token dies with the session on the server.
  }
}
