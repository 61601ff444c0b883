/*
 * Goes through the shop as a buyer: buying, the reveal of new items, double taps, and the turning
 * 3D character. Items and gems are put straight into the server's store, the page is used like a
 * phone, and the store is read again to see what was really paid or chosen. The tests share
 * browser and server, but each signs in its own buyer, so balances and items do not mix.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { RoomRecord } from '#rules/records/room.ts';
import { signIn, type TestPlayer, type TestServer } from '#server/testPlayer.ts';
import { type Browser, shareBrowser } from './kit/browser.ts';
import { tapTwice } from './kit/finger.ts';
import { endReveal, revealOf } from './kit/itemReveal.ts';
import { openAs } from './kit/player.ts';
import { countResources, readResources } from './kit/resources.ts';
import { goTo } from './kit/runningApp.ts';
import { startServerWithoutBots } from './kit/server.ts';

let browser: Browser;
let server: TestServer;

beforeAll(async () => {
  [browser, server] = await Promise.all([shareBrowser(), startServerWithoutBots()]);
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
});

/**
 * Puts an item into the player's possession without a purchase. With isEffectPending set, the shop
 * reveals it at its next opening; without it the item is simply there.
 */
function giveItem({ id: userId }: TestPlayer, itemId: string, isEffectPending: boolean) {
  const createdAt = new Date().toISOString();
  server.context.store.ownedItems.put({
    id: `${userId}:${itemId}`,
    userId,
    itemId,
    isEffectPending,
    createdAt,
  });
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const card = (page: Page, name: string) => page.locator('.item-card', { hasText: name });

it('bought and given items are revealed once', async () => {
  const buyer = await signIn(server, '+989186000001');
  // One purchase brings the 130 gems down to the 10 expected below, so the item costs 120 and a
  // second one could not be paid.
  server.give(buyer, { gem: 130 });
  for (const itemId of ['football_disc_neon_kitten', 'chess_skin_marble']) giveItem(buyer, itemId, true);
  const phone = await openAs(browser, server, buyer, '/shop');
  const { page } = phone;
  const picture = revealOf(page).locator('.reveal-item img');
  // The natural width is that of the loaded file, whatever size the picture has on the page.
  const pictureWidth = () => picture.evaluate((image: HTMLImageElement) => image.naturalWidth);
  // The large picture has taken the place of the small one.
  await expect.poll(pictureWidth).toBe(640);
  await endReveal(page, 'مهره بچه‌گربه نئونی');
  await endReveal(page, 'شطرنج مرمری');
  // The cards would cut the castle, so it hides.
  const castle = page.getByAltText('Castle');
  // Waiting for hidden also succeeds while there is no such element, so the castle has to be in
  // the page first.
  await castle.waitFor({ state: 'attached' });
  await castle.waitFor({ state: 'hidden' });
  await card(page, 'مهره ستاره آبی').click();
  // A second tap buys nothing; a refusal would be a console error.
  await page.getByRole('button', { name: 'خرید', exact: true }).dblclick();
  await endReveal(page, 'مهره ستاره آبی');
  await card(page, 'مهره ستاره آبی').getByText('خریده‌شده').waitFor();
  expect(await card(page, 'مهره ستاره آبی').isDisabled()).toBe(true);
  expect(server.context.store.users.get(buyer.id)?.gem).toBe(10);

  // Ten gems are too few for this item. The server's refusal shows up as an error with 400, which
  // the phone is told to expect.
  phone.expectedErrors.push(/400/);
  await card(page, 'زمین یخ‌زده').click();
  await press(page, 'خرید');
  await page.getByText('جم کافی ندارید.').waitFor();
  expect(await revealOf(page).count()).toBe(0);

  const isWaiting = () =>
    server.context.store.ownedItems.find('user', buyer.id).some(({ isEffectPending }) => isEffectPending);
  // The server has to know that the items were revealed before the page is loaded again, or they
  // would still be pending.
  await expect.poll(isWaiting).toBe(false);
  // Set up before the reload, so that the answer is not missed.
  const effects = page.waitForResponse('**/shop/game-items/pending-effects');
  await page.reload();
  expect(await (await effects).json()).toEqual([]);
  // Once the card shows its state, the items have loaded, and the missing reveal means something.
  await card(page, 'مهره بچه‌گربه نئونی').getByText('خریده‌شده').waitFor();
  expect(await revealOf(page).count()).toBe(0);
  await phone.close();
});

it('the second of two quick taps neither buys what the first has opened nor reaches what it has uncovered', async () => {
  const buyer = await signIn(server, '+989186000005');
  server.give(buyer, { gem: 1000 });
  const phone = await openAs(browser, server, buyer, '/shop');
  const { page } = phone;
  const middleOf = async (element: Locator) => {
    const box = await element.boundingBox();
    if (!box) throw new Error('Not shown');
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  };
  const item = card(page, 'مهره ستاره آبی');
  const dialog = page.getByRole('dialog');

  await item.click();
  // The dialog is opened once just to learn where its buy button lies, then closed. The card is
  // scrolled to that height afterwards.
  const buttonPlace = await middleOf(dialog.getByRole('button', { name: 'خرید', exact: true }));
  await dialog.getByRole('button', { name: 'بستن' }).click();
  await dialog.waitFor({ state: 'detached' });
  const { y } = await middleOf(item);
  // Scrolls the nearest ancestor that has its own scrolling. With the card at 500 and the button
  // at 620 the distance is -120, which moves the content down by 120 and so brings the card to
  // 620.
  await item.evaluate((element, distance) => {
    for (let box = element.parentElement; box; box = box.parentElement) {
      if (getComputedStyle(box).overflowY === 'auto') return box.scrollBy(0, distance);
    }
  }, y - buttonPlace.y);
  // Positions can be fractions of a pixel, and the scrolling may take a moment, hence the
  // tolerance and the polling.
  await expect.poll(async () => Math.abs((await middleOf(item)).y - buttonPlace.y)).toBeLessThan(2);
  // The first tap opens the dialog, and the second lands where the buy button appears. That button
  // must still be there afterwards, and no gems may be gone.
  await tapTwice(page, buttonPlace);
  await dialog.getByRole('button', { name: 'خرید', exact: true }).waitFor();

  // Below the button that closes the dialog lies another item.
  const closeButton = dialog.getByRole('button', { name: 'بستن' });
  // It stands still once the dialog has opened.
  await closeButton.click({ trial: true });
  // Chromium takes a tap that follows others too soon for part of a double tap, and makes no click of it.
  await page.waitForTimeout(1000);
  // The first tap closes the dialog, and the second falls on the item it covered. Had that opened
  // the item, a dialog would be found below.
  await tapTwice(page, await middleOf(closeButton));
  await page.getByTitle('Chat').tap();
  await expect.poll(() => new URL(page.url()).pathname).toBe('/chat');
  expect(await dialog.count()).toBe(0);
  expect(server.context.store.users.get(buyer.id)?.gem).toBe(1000);
  await phone.close();
});

it('a character can be turned before it is bought, leaves nothing on the graphics card, and is chosen in the lobby of any game with characters', async () => {
  const buyer = await signIn(server, '+989186000002');
  // Starts on another page because an init script takes effect at the next load. The counting has
  // to be in place before the shop creates anything.
  const phone = await openAs(browser, server, buyer, '/empty');
  const { page } = phone;
  await page.addInitScript(countResources);
  await page.goto(`${server.url}/shop`);
  const models = '**/game-shared_character-*';
  // Blocks the models before the card is opened, so that the first opening has to do without them.
  await page.route(models, (route) => route.abort());
  phone.expectedErrors.push(/ERR_FAILED/, /Could not load .*\.glb/);
  await card(page, 'آشپز').click();
  // Without the models its picture stands on the stage.
  await page.locator('.character-view img').waitFor();
  await page.unroute(models);
  await press(page, 'بستن');

  const figure = page.getByRole('img', { name: 'آشپز', exact: true });
  // Three rounds, as something left behind by one opening would show up in the counts of the next.
  for (let opening = 0; opening < 3; opening += 1) {
    await card(page, 'آشپز').click();
    await figure.locator('canvas').waitFor();
    // The models have to be loaded before the dialog is closed, or there would be little to free.
    await page.getByText('در حال بارگذاری…').waitFor({ state: 'detached' });
    expect((await readResources(page)).contexts).toBe(1);
    await press(page, 'بستن');
    // Freeing may finish a little after the dialog is gone, so the counts are polled until they
    // reach zero.
    await expect.poll(() => readResources(page)).toMatchObject({ contexts: 0, graphics: 0 });
  }

  const { store } = server.context;
  const itemId = 'table_arena_skin_bmodk';
  // Given without a pending effect, as no reveal is wanted here.
  giveItem(buyer, itemId, false);
  const gameId = [...store.games.all()].find(({ slug }) => slug === 'laser_runner')?.id;
  const room = (await buyer.call<RoomRecord>('POST', `/games/${gameId}/rooms`, {})).body;
  await goTo(page, `/rooms/${room.id}`);
  await press(page, 'انتخاب کاراکتر');
  await press(page, 'آشپز');
  await page.getByText('آیتم انتخاب شد').waitFor();
  // The choice is made in the lobby of laser_runner but stored under table_arena, which is how it
  // can serve other games with characters.
  expect(store.itemSelections.get(`${buyer.id}:table_arena:skin`)?.itemId).toBe(itemId);
  await phone.close();
});
