/*
 * Follows chat messages to Reza on both ways to a notification. While he has no page open, the
 * server hands a payload to a replaced `sendPush`, and the test passes it to the service worker
 * through DevTools. While a page is connected, that page creates the notification itself. The
 * tests share one phone and the list of pushed payloads, and have to run in this order, as the
 * second expects the single payload of the first.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { PushPayload } from '#server/outside/push.ts';
import { pairKey } from '#server/store/social.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { openAs } from './kit/player.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

const pushed: PushPayload[] = [];
let browser: Browser;
let server: TestServer;
let sara: TestPlayer;
let reza: TestPlayer;
let ali: TestPlayer;
let phone: Phone;

/** Test browsers refuse push subscriptions, but register the service worker. */
const refusedSubscription = /\[web-push\] subscribe failed|does not support the Push API in incognito/;

beforeAll(async () => {
  [browser, server] = await Promise.all([
    shareBrowser(),
    startServerWithoutBots(
      {},
      {
        // Only records the payload, so nothing leaves the server and the test decides when the
        // browser gets it.
        async sendPush(_subscription, payload) {
          pushed.push(payload);
          return 'sent';
        },
      },
    ),
  ]);
  sara = await signIn(server, '+989180000001', 'سارا');
  reza = await signIn(server, '+989180000002', 'رضا');
  ali = await signIn(server, '+989180000003', 'علی');
  for (const friend of [sara, ali]) {
    const userIds: [string, string] = [friend.id, reza.id];
    const createdAt = new Date().toISOString();
    // Both senders become Reza's friends directly in the store, without a request that he would
    // have to accept.
    server.context.store.friendships.put({ id: pairKey(...userIds), userIds, createdAt });
  }
  phone = await openAs(browser, server, reza, '/games', { permissions: ['notifications'] });
  phone.expectedErrors.push(refusedSubscription);
});
afterAll(async () => {
  await phone?.close();
  await browser?.close();
  await server?.close();
});

/**
 * Goes through the HTTP route as the sender, so the server decides by itself how Reza is told.
 */
const write = (message: string, sender = sara) =>
  sender.call('POST', `/chat/${reza.id}/messages`, { message });
const pathOf = (page: Page) => new URL(page.url()).pathname;

it('a message to somebody who is away is shown by the push worker, and a tap opens its chat', async () => {
  // `ready` resolves only once a worker is active, so this also waits for the registration.
  const registered = await phone.page.evaluate(async () => {
    const { active } = await navigator.serviceWorker.ready;
    return active?.scriptURL;
  });
  expect(registered).toBe(`${server.url}/push-worker.js`);

  // Without an open page the message has to come by push.
  await phone.page.goto('about:blank');
  // The server notices the closed connection a little later. A message written before that would
  // find him still present.
  await expect.poll(() => server.context.presence.isConnected(reza.id)).toBe(false);
  // Stands in for the subscription that the browser refuses. Its made-up endpoint and keys are not
  // used, because `sendPush` is replaced.
  await reza.call('POST', '/push/web-subscription', {
    endpoint: 'https://push.example/reza',
    keys: { p256dh: 'p', auth: 'a' },
  });
  await write('بازی کنیم؟');
  // Not polled: the payload must have been handed over by the time the request is answered.
  expect(pushed).toHaveLength(1);

  await phone.page.goto(`${server.url}/games`);
  const tools = await phone.page.context().newCDPSession(phone.page);
  // The listener is added before `ServiceWorker.enable`, which makes DevTools report the
  // registrations; added later, it could miss them. Only the first match counts, as a promise
  // resolves once.
  const registration = new Promise<string>((resolve) => {
    tools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
      for (const { registrationId, scopeURL } of registrations) {
        if (scopeURL.startsWith(server.url)) resolve(registrationId);
      }
    });
  });
  await tools.send('ServiceWorker.enable');
  await tools.send('ServiceWorker.deliverPushMessage', {
    origin: server.url,
    registrationId: await registration,
    data: JSON.stringify(pushed[0]),
  });
  const readShown = () =>
    phone.page.evaluate(async () => {
      const { getNotifications } = ServiceWorkerRegistration.prototype;
      const shown = await getNotifications.call(await navigator.serviceWorker.ready);
      // Notification objects cannot leave the page, so their fields are copied into plain ones.
      return shown.map(({ title, body, tag, data }) => ({ title, body, tag, data }));
    });
  await expect.poll(readShown).toEqual([
    {
      title: 'سارا',
      body: 'بازی کنیم؟',
      tag: `dm:${sara.id}`,
      data: { type: 'direct-message', friendId: sara.id },
    },
  ]);

  // DevTools cannot tap a notification, so the service worker gets the event of a tap.
  const [worker] = phone.page.context().serviceWorkers();
  await worker?.evaluate(`registration.getNotifications().then(([notification]) => {
    dispatchEvent(new NotificationEvent('notificationclick', { notification }));
  })`);
  // The tap has to lead the page that is already open to the chat, and to remove the notification
  // as well.
  await expect.poll(() => pathOf(phone.page)).toBe(`/chat/${sara.id}`);
  expect(await readShown()).toEqual([]);
});

it('an open page tells of messages itself, but never of those in the chat that it shows', async () => {
  await phone.page.evaluate(() => {
    const shown: Notification[] = [];
    // The class extends the browser's own `Notification`, which is still in place while the class
    // is being defined. Notifications are therefore really created, and also kept in `shown`. A
    // full reload would lose both the class and the list.
    window.Notification = class extends Notification {
      constructor(title: string, options?: NotificationOptions) {
        super(title, options);
        shown.push(this);
      }
    };
    Object.assign(window, { shown });
  });
  const readTexts = () =>
    phone.page.evaluate<string[]>("shown.map(({ title, body }) => title + ': ' + body)");
  await goTo(phone.page, `/chat/${sara.id}`);
  // Until he is connected, a message would take the way of the push.
  await expect.poll(() => server.context.presence.isConnected(reza.id)).toBe(true);
  await phone.page.locator('#app-splash').waitFor({ state: 'detached' });
  await write('می‌بینی؟');
  // From here the page takes itself for hidden, though it still shows Sara's chat.
  await phone.page.evaluate(() => Object.defineProperty(document, 'hidden', { get: () => true }));
  await write('رفتی؟');
  await write('کجایی؟', ali);
  // Ali's message is written last, so a list with it alone shows that neither of Sara's was
  // announced, not even the one sent while the page was hidden.
  await expect.poll(readTexts).toEqual([expect.stringContaining('کجایی؟')]);
  await phone.page.evaluate("shown[0].dispatchEvent(new Event('click'))");
  await expect.poll(() => pathOf(phone.page)).toBe(`/chat/${ali.id}`);
  // Still the payload of the first test: a connected player gets no push.
  expect(pushed).toHaveLength(1);
});
