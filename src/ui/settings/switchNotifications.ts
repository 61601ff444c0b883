/*
 * Carries the notification setting over to the platform in use. The setting is stored first, then
 * the session decides what can be done: the native shell handles its message service, while a
 * browser subscribes or unsubscribes if there is a token. Errors from that work are swallowed, so
 * callers can await it without handling them.
 */
import {
  ensureCompanionDeviceRegistered,
  startAndroidMessageService,
  stopAndroidMessageService,
} from '#core/notifications/companionDevice.ts';
import { ensureWebPushSubscribed } from '#core/notifications/webPush.ts';
import { sessionStore } from '#core/session/store.ts';
import { settingsStore } from '#core/settings/store.ts';
import { clearAndroidCompanionSession, unsubscribeWebPush } from '#core/wrapper/pushSignOut.ts';
import { isNativeShell } from '#media/platform.ts';
import type { UserId } from '#rules/records/ids.ts';

/** Stores the setting first: it stays even when the device or the server cannot apply it now. */
export async function switchNotifications(enabled: boolean) {
  settingsStore.getState().setNotificationsEnabled(enabled);
  const { token, user } = sessionStore.getState();
  try {
    if (isNativeShell()) await switchInWrapper(enabled, token, user?.id);
    else if (token && enabled) await ensureWebPushSubscribed(token);
    else if (token) await unsubscribeWebPush(token);
  } catch {
    // Repeated at the next sign-in.
  }
}

/**
 * Switching off works without a token, so the service stops for a signed-out user too. Switching
 * on needs a token, a user id and a successful registration before the service starts.
 */
async function switchInWrapper(enabled: boolean, token: string | null, userId: UserId | undefined) {
  if (!enabled) {
    stopAndroidMessageService();
    await clearAndroidCompanionSession(token ?? undefined);
  } else if (token && userId && (await ensureCompanionDeviceRegistered(token, userId))) {
    await startAndroidMessageService();
  }
}
