/*
 * Walks two friends through the lobby on real pages: creating, inviting, joining, leaving and
 * starting. Taps go through the phones, while the server's API and store prepare situations and
 * confirm what the pages claim. The guest's phone reaches the server through a line that can be
 * held up, which lets a test choose the order in which messages meet. The tests share players and
 * phones and run in sequence, so each begins where the previous one left the pages.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { RoomMembership, RoomRecord } from '#rules/records/room.ts';
import type { FriendRequestRecord, NotificationRecord } from '#rules/records/social.ts';
import { leaveRoom } from '#server/rooms/leave.ts';
import { findGame } from '#server/rooms/testTable.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, type Phone, shareBrowser } from './kit/browser.ts';
import { type Line, openLine } from './kit/line.ts';
import { openAs } from './kit/player.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;
let owner: TestPlayer;
let guest: TestPlayer;
let ownerPhone: Phone;
let guestPhone: Phone;
let guestLine: Line;

/** Two friends, each with a phone; the guest's starts with the link of a room that is gone. */
beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
  owner = await signIn(server, '09123001001', 'آرش');
  guest = await signIn(server, '09123001002', 'سارا');
  // Only the guest's page goes through the line; his direct API calls use the server itself.
  guestLine = await openLine(server.url);
  await owner.call('POST', '/friends/requests', { receiverId: guest.id });
  // The guest has just been created, so the first notification is taken to be the friend request,
  // whose id is needed to accept it.
  const [request] = (await guest.call<NotificationRecord[]>('GET', '/notifications')).body;
  await guest.call<FriendRequestRecord>('POST', `/friends/requests/${request?.friendRequest.id}/accept`);
  [ownerPhone, guestPhone] = await Promise.all([
    openAs(browser, server, owner, '/games'),
    openAs(browser, guestLine, guest, `/rooms/${randomUUID()}`),
  ]);
  // The random room id belongs to no room, so a 404 is part of this start.
  guestPhone.expectedErrors.push(/404/);
});
afterAll(async () => {
  // Setup may have failed halfway, so any of these can be undefined. The pages close before the
  // line and the server they talk to.
  await ownerPhone?.close();
  await guestPhone?.close();
  await guestLine?.close();
  await browser?.close();
  await server?.close();
});

/**
 * A string matches any part of the name regardless of case, and a click fails if several buttons
 * match.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const path = (page: Page) => new URL(page.url()).pathname;

/** Takes the owner from the home page to a new room, by taps only. */
async function createRoom(): Promise<string> {
  const { page } = ownerPhone;
  // Starts from a known page, wherever the previous test left the phone.
  await goTo(page, '/games');
  await button(page, 'START').click();
  await button(page, /Tic Tac Toe/).click();
  await button(page, 'Create room').click();
  // The hyphen in the pattern stands for those of a room id, so the address of a room list does
  // not match.
  await page.waitForURL('**/rooms/*-*');
  return path(page).replace('/rooms/', '');
}

async function invite(page: Page) {
  // The page has to show a room already. Waiting for the changed label makes sure the invitation
  // went through, and waiting for the dialog to vanish keeps it from catching the next tap.
  await button(page, 'Friends').click();
  await button(page, 'دعوت').click();
  await button(page, 'دعوت شد').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

async function roomOf(player: TestPlayer) {
  // Asks the server rather than the page, and gives null for a player without a room.
  return (await player.call<RoomMembership | null>('GET', '/rooms/current-membership')).body?.roomId ?? null;
}

// Relies on the address with which the guest's phone was opened, so it has to come before tests
// that move that page.
it('leads away from a room that is gone', async () => {
  const { page } = guestPhone;
  await page.waitForURL('**/games');
  await button(page, 'START').waitFor();
});

/** Waits until the address and the page are those of the game's rooms. */
async function reachRoomList(page: Page) {
  await page.waitForURL('**/games/*/rooms');
  await button(page, 'Create room').waitFor();
}

it('shows a removed player out, and lets nobody back in who was not invited again', async () => {
  const { page } = guestPhone;
  const roomId = await createRoom();
  await invite(ownerPhone.page);
  await goTo(page, `/rooms/${roomId}`);
  await button(page, 'من آماده‌ام!').waitFor();
  // Listed before the removal, since the errors can arrive as soon as the owner taps.
  guestPhone.expectedErrors.push(/اخراج/, /403/);

  await button(ownerPhone.page, 'گزینه‌های بازیکن').click();
  await ownerPhone.page.getByRole('menuitem', { name: 'ترک اتاق' }).click();
  // The text may appear in more than one place, and waiting on several matches would fail without
  // first().
  await page.getByText('شما از این اتاق اخراج شده‌اید').first().waitFor();
  await reachRoomList(page);
  expect(await roomOf(guest)).toBe(null);

  // The same link as before, now without a new invitation: the guest must end up at the list with
  // no seat.
  await goTo(page, `/rooms/${roomId}`);
  await reachRoomList(page);
  expect(await roomOf(guest)).toBe(null);

  // A fresh invitation lifts the ban, shown by the ready button that only a seated guest gets to
  // see.
  await invite(ownerPhone.page);
  await goTo(page, `/rooms/${roomId}`);
  await button(page, 'من آماده‌ام!').waitFor();
});

it('offers a subscription to a visitor who needs one, and leads back', async () => {
  // One hour for the owner alone. The guest has none, so the room's link offers him a
  // subscription.
  server.give(owner, { subscriptionUntil: new Date(Date.now() + 3_600_000).toISOString() });
  const { id } = await findGame(owner, 'ludo');
  const room = (await owner.call<RoomRecord>('POST', `/games/${id}/rooms`, {})).body;
  const { page } = guestPhone;
  await goTo(page, `/rooms/${room.id}`);
  await button(page, 'تهیه اشتراک').click();
  await page.getByRole('dialog', { name: 'اشتراک ویژه' }).waitFor();
  // Closing the offer without buying must lead to the list of games and not leave him on the
  // room's address.
  await page.keyboard.press('Escape');
  await page.waitForURL('**/games/list');
});

it('keeps the seat over a reload but not for long, and gives it up with the back button of the page or the phone', async () => {
  const { page } = ownerPhone;
  const roomId = await createRoom();
  await page.reload();
  await button(page, 'Start game').waitFor();
  // A reload drops the connection for a moment, which must not cost the seat.
  expect(await roomOf(owner)).toBe(roomId);

  ownerPhone.expectedErrors.push(/404/);
  await page.goto('about:blank');
  // Takes the owner out on the server while his page is away, so the test need not wait out a long
  // absence.
  leaveRoom(server.context, { id: roomId }, owner.id);
  await page.goBack();
  await page.getByText('مدتی آنلاین نبودید').waitFor();
  await button(page, 'Create room').click();
  await button(page, 'Start game').waitFor();
  // The page's own button; further down goBack stands for the button of the phone. Both must free
  // the seat.
  await button(page, 'Back').click();
  await page.waitForURL('**/games/*/rooms');
  // Polled because the address can change before the server has handled the leaving.
  await expect.poll(() => roomOf(owner)).toBe(null);

  await button(page, 'Create room').click();
  await page.waitForURL('**/rooms/*-*');
  await button(page, 'Start game').waitFor();
  await page.goBack();
  await page.waitForURL('**/games/*/rooms');
  await expect.poll(() => roomOf(owner)).toBe(null);
});

it('forgets what a player has tapped without a connection', async () => {
  const { page, expectedErrors } = guestPhone;
  const roomId = await createRoom();
  // Seats the guest through the API, so the page only has to show the room.
  await guest.call('POST', `/rooms/${roomId}/join`, {});
  await goTo(page, `/rooms/${roomId}`);
  // Matches the button only while it is enabled, so the later tap cannot land before the page
  // accepts it.
  const ready = page.getByRole('button', { name: 'من آماده‌ام!', disabled: false });
  await ready.waitFor();
  expectedErrors.push(/ERR_INTERNET_DISCONNECTED/, /connect_error/);
  await page.context().setOffline(true);
  await page.getByText('اتصال قطع یا ضعیف است…').waitFor();
  // This tap must not be kept and sent after the connection returns.
  await ready.click();
  // Answers the message with which the page joins the room again, after all that it has kept.
  const joined = guestPhone.hear('chat:history');
  await page.context().setOffline(false);
  await joined;
  // Reads the server's own record. If the room were gone, the empty list would make the
  // expectation fail instead of throwing on undefined.
  const { members = [] } = server.context.store.rooms.get(roomId) ?? {};
  expect(members.find(({ userId }) => userId === guest.id)).toMatchObject({ isReady: false });
});

it('lets a player go who leaves just as the match starts, and leads him there later', async () => {
  const { page } = guestPhone;
  const { matches, rooms } = server.context.store;
  // Leaving 0 ms after the start must let the guest go; after 3000 ms he must be led into the
  // match instead.
  for (const lateMs of [0, 3000]) {
    const roomId = await createRoom();
    await goTo(page, `/rooms/${roomId}`);
    await button(page, 'من آماده‌ام!').click();
    await button(page, 'نه! منصرف شدم').waitFor();
    // The news of the match and his leaving meet on the way.
    guestLine.stall();
    await button(ownerPhone.page, 'Start game').click();
    // Without a match id the lookup uses an empty key and finds nothing, so polling goes on until
    // the match is stored.
    await expect.poll(() => matches.get(rooms.get(roomId)?.matchId ?? '')).toBeDefined();
    await button(page, 'Back').click();
    const match = matches.get(rooms.get(roomId)?.matchId ?? '');
    // Sets the age of the match just before the held messages move on, so a slow machine does not
    // decide which case is tested.
    if (match) matches.put({ ...match, startedAt: Date.now() - lateMs });
    guestLine.move();
    if (lateMs > 0) await page.waitForURL(`**/rooms/${roomId}/game`);
    else await expect.poll(() => roomOf(guest)).toBe(null);
    // After the late round the guest still has his seat, which would get in the way of the next
    // test.
    leaveRoom(server.context, { id: roomId }, guest.id);
  }
});

it('leads two friends from START into a match', async () => {
  const { page } = ownerPhone;
  const roomId = await createRoom();
  // The owner is alone in the room, so the match cannot be started yet.
  expect(await button(page, 'Start game').isDisabled()).toBe(true);
  await invite(page);
  await goTo(guestPhone.page, `/rooms/${roomId}`);
  await button(guestPhone.page, 'من آماده‌ام!').click();
  // The button for taking it back shows that the guest's readiness has registered, which the
  // owner's start depends on.
  await button(guestPhone.page, 'نه! منصرف شدم').waitFor();
  await button(page, 'Start game').click();
  await Promise.all([page, guestPhone.page].map((shown) => shown.waitForURL(`**/rooms/${roomId}/game`)));
});
