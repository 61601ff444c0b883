import { isIos, isIosBrowser, isNativeShell, isStandalone } from '#media/platform.ts';
import { deleteAuthCompanionDevice } from '../rest/auth.ts';
import { deletePushWebSubscription } from '../rest/push.ts';
import { getAndroidBridge } from './androidBridge.ts';

export const SERVICE_WORKER_PATH = '/push-worker.js';

export function isWebPushSupported(): boolean {
  if (!globalThis.window || isNativeShell()) return false;
  if (!('Notification' in window && 'serviceWorker' in navigator && 'PushManager' in window)) return false;
  return !isIos() || isStandalone();
}

/** iOS browsers support push only for apps on the home screen. */
export const needsIosInstallForPush = (): boolean => !isNativeShell() && isIosBrowser();

/** Ends the web push subscription of this device. Awaited by the sign-out, so it never rejects. */
export async function unsubscribeWebPush(token?: string) {
  if (!isWebPushSupported()) return;
  try {
    const registration = await navigator.serviceWorker.getRegistration(SERVICE_WORKER_PATH);
    const subscription = await registration?.pushManager.getSubscription();
    if (!subscription) return;
    await subscription.unsubscribe().catch(() => false);
    if (token) await deletePushWebSubscription(token, subscription.endpoint);
  } catch {
    // The server deletes a subscription that push services report as gone.
  }
}

/** Ends the session of the Android wrapper's message service. Never rejects either. */
export async function clearAndroidCompanionSession(token?: string) {
  if (!isNativeShell()) return;
  if (token) await deleteAuthCompanionDevice(token).catch(() => undefined);
  try {
    getAndroidBridge()?.clearCompanionToken?.();
  } catch {
    // The server ends the wrapper's session together with the user's.
  }
}
