import { isNativeShell } from '#media/platform.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { FriendRecord } from '#rules/records/social.ts';
import { getMessageDisplayText } from '../chatMarkup.ts';
import { settingsStore } from '../settings/store.ts';
import { getAndroidBridge } from '../wrapper/androidBridge.ts';
import { SERVICE_WORKER_PATH } from '../wrapper/pushSignOut.ts';

/** Data for the service worker, which opens the right page when the notification is tapped. */
interface PushNotificationData {
  type: 'direct-message' | 'staff-new-member';
  friendId: UserId;
}

interface Notice {
  title: string;
  body: string;
  /** A later notification with the same tag replaces this one. */
  tag: string;
  data: PushNotificationData;
  onClick: () => void;
}

const isUnasked = () => 'Notification' in globalThis && Notification.permission === 'default';

/** Firefox and Safari refuse the question for notifications when no tap precedes it. */
const isAfterTap = () => navigator.userActivation?.isActive !== false;

const waitForTap = (signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    window.addEventListener('click', () => resolve(), { capture: true, once: true, signal });
    signal.addEventListener('abort', () => resolve(), { once: true });
  });

/** Asks the user once; later calls return the browser's permission. */
async function mayShowSystemNotifications(): Promise<boolean> {
  if (!('Notification' in globalThis)) return false;
  if (!isUnasked() || !isAfterTap()) return Notification.permission === 'granted';
  try {
    return (await Notification.requestPermission()) === 'granted';
  } catch {
    return false;
  }
}

/** After a start it asks at the first tap, unless `signal` is aborted before by the session's end. */
export async function ensureMessageNotificationPermission(signal: AbortSignal): Promise<boolean> {
  if (!isNativeShell()) {
    if (isUnasked() && !isAfterTap()) await waitForTap(signal);
    return !signal.aborted && mayShowSystemNotifications();
  }
  getAndroidBridge()?.requestNotificationPermission?.();
  return true;
}

async function showSystemNotification({ title, body, tag, data, onClick }: Notice) {
  const options = { body, tag, data, renotify: true, dir: 'rtl', lang: 'fa' } as const;
  try {
    const notification = new Notification(title, options);
    notification.onclick = () => {
      window.focus();
      onClick();
      notification.close();
    };
  } catch {
    // On phones only the service worker can show notifications; it also handles the tap.
    const registration = await navigator.serviceWorker.getRegistration(SERVICE_WORKER_PATH);
    await registration?.showNotification(title, options);
  }
}

async function show(notice: Notice) {
  if (!settingsStore.getState().notificationsEnabled) return;
  try {
    const bridge = isNativeShell() ? getAndroidBridge() : undefined;
    if (bridge?.showMessageNotification) {
      bridge.showMessageNotification(notice.title, notice.body, notice.data.friendId);
    } else if (await mayShowSystemNotifications()) {
      await showSystemNotification(notice);
    }
  } catch {
    // Only the notification is lost; the message is in the chat.
  }
}

/** No notifications about the open conversation. */
export const isViewingDirectChat = (path: string, friendId: UserId) =>
  path.replace(/\/$/, '') === `/chat/${friendId}`;

function getSenderDisplayName(senderId: UserId, friends: FriendRecord[] = []): string {
  const sender = friends.find(({ id }) => id === senderId);
  return sender?.fullName?.trim() || sender?.userId || 'پیام جدید';
}

interface DirectMessageNotice {
  senderId: UserId;
  /** Message body with its markup tokens. */
  message: string;
  friends?: FriendRecord[];
  onOpenChat: (senderId: UserId) => void;
}

export const showDirectMessageNotification = ({
  senderId,
  message,
  friends,
  onOpenChat,
}: DirectMessageNotice) =>
  show({
    title: getSenderDisplayName(senderId, friends),
    body: getMessageDisplayText(message).trim() || 'پیام جدید',
    tag: `dm:${senderId}`,
    data: { type: 'direct-message', friendId: senderId },
    onClick: () => onOpenChat(senderId),
  });

export function showStaffNewMemberNotification({
  fullName,
  onOpen,
}: {
  fullName: string;
  onOpen: () => void;
}) {
  const title = `${fullName.trim() || 'کاربر جدید'} عضو نوارو شد ✅`;
  return show({
    title,
    body: 'عضو جدید',
    tag: `staff-new-member:${title}`,
    data: { type: 'staff-new-member', friendId: '' },
    onClick: onOpen,
  });
}
