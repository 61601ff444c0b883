/* Shows Web Push notifications and opens the right page when one is tapped. It caches nothing and handles no
   requests. */

const isStaffNews = (type) => type === 'staff-new-member';

function readPayload(data) {
  try {
    return data?.json() ?? {};
  } catch {
    return {};
  }
}

function showMessage(data) {
  const { type = 'direct-message', title, body, friendId = '', tag } = readPayload(data);
  return self.registration.showNotification(title || 'نوارو', {
    body: body || (isStaffNews(type) ? 'عضو جدید' : 'پیام جدید'),
    ...(tag && { tag, renotify: true }),
    dir: 'rtl',
    lang: 'fa',
    icon: '/icons/icon-192.png',
    badge: '/icons/icon-192.png',
    data: { type, friendId },
  });
}

async function openApp({ type = 'direct-message', friendId = '' }) {
  const message = isStaffNews(type) ? { type: 'open-staff-panel' } : { type: 'open-direct-chat', friendId };
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true });
  const page = pages.find((client) => 'focus' in client);
  if (page) {
    // Sent before `focus()`: if the browser keeps the window in the background, the chat is opened there all the same.
    page.postMessage(message);
    await page.focus();
    return;
  }
  const chatPath = friendId ? `/chat/${encodeURIComponent(friendId)}` : '/chat';
  await self.clients.openWindow(isStaffNews(type) ? '/' : chatPath);
}

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));
self.addEventListener('push', (event) => event.waitUntil(showMessage(event.data)));
self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(openApp(event.notification.data ?? {}));
});
