import {
  ensureCompanionDeviceRegistered,
  startAndroidMessageService,
} from '#core/notifications/companionDevice.ts';
import { ensureMessageNotificationPermission } from '#core/notifications/messageNotifications.ts';
import { ensureWebPushSubscribed } from '#core/notifications/webPush.ts';
import { getAppSource } from '#core/paymentChannel.ts';
import { sessionStore } from '#core/session/store.ts';
import { settingsStore } from '#core/settings/store.ts';
import { countRestoredBazaarPurchases, countRestoredMyketPurchases } from '#core/wrapper/storeBilling.ts';
import { isNativeShell } from '#media/platform.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Sends purchases to the server that were paid in the app store before the app was closed or went offline. */
async function restorePurchases(token: string) {
  const countRestored = { myket: countRestoredMyketPurchases, bazaar: countRestoredBazaarPurchases };
  const source = getAppSource();
  if (source !== 'myket' && source !== 'bazaar') return;
  try {
    if ((await countRestored[source](token)) > 0) await sessionStore.getState().refreshCurrentUser();
  } catch {
    // The next sign-in or purchase tries again.
  }
}

/** Starts the services of a session; stops between two steps when `signal` is aborted by the session's end. */
export async function startSignInServices(token: string, userId: UserId, signal: AbortSignal) {
  await ensureMessageNotificationPermission(signal);
  if (signal.aborted) return;
  const { notificationsEnabled } = settingsStore.getState();
  if (!isNativeShell()) {
    if (notificationsEnabled) await ensureWebPushSubscribed(token);
    return;
  }
  void restorePurchases(token);
  if (!notificationsEnabled) return;
  const isRegistered = await ensureCompanionDeviceRegistered(token, userId);
  if (isRegistered && !signal.aborted) await startAndroidMessageService();
}
