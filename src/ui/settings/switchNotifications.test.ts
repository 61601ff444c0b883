import { beforeEach, expect, test, vi } from 'vitest';
import * as companion from '#core/notifications/companionDevice.ts';
import { ensureWebPushSubscribed } from '#core/notifications/webPush.ts';
import { sessionStore } from '#core/session/store.ts';
import { settingsStore } from '#core/settings/store.ts';
import * as signOut from '#core/wrapper/pushSignOut.ts';
import { isNativeShell } from '#media/platform.ts';
import { switchNotifications } from './switchNotifications.ts';

vi.mock('#core/notifications/companionDevice.ts');
vi.mock('#core/notifications/webPush.ts');
vi.mock('#core/wrapper/pushSignOut.ts');
vi.mock('#media/platform.ts', async (original) => ({
  ...(await original<typeof import('#media/platform.ts')>()),
  isNativeShell: vi.fn(() => false),
}));

beforeEach(() => {
  vi.clearAllMocks();
  sessionStore.setState({ token: 'token' });
});

test('a browser subscribes and unsubscribes', async () => {
  await switchNotifications(false);
  expect(settingsStore.getState().notificationsEnabled).toBe(false);
  expect(signOut.unsubscribeWebPush).toHaveBeenCalledWith('token');
  await switchNotifications(true);
  expect(ensureWebPushSubscribed).toHaveBeenCalledWith('token');
  expect(companion.startAndroidMessageService).not.toHaveBeenCalled();
});

test('the Android app stops its message service and forgets the session there', async () => {
  vi.mocked(isNativeShell).mockReturnValue(true);
  await switchNotifications(false);
  expect(companion.stopAndroidMessageService).toHaveBeenCalled();
  expect(signOut.clearAndroidCompanionSession).toHaveBeenCalledWith('token');
  expect(signOut.unsubscribeWebPush).not.toHaveBeenCalled();
  vi.mocked(isNativeShell).mockReturnValue(false);
});

test('a failure leaves the wish of the user', async () => {
  vi.mocked(signOut.unsubscribeWebPush).mockRejectedValueOnce(new Error('offline'));
  await switchNotifications(false);
  expect(settingsStore.getState().notificationsEnabled).toBe(false);
});
