/*
 * Drives the bot flow editor with mouse, keyboard and fingers, and checks the result mostly in the
 * store that the gallery page puts on its window. The desktop tests share one page, which
 * `startAnew` resets before each of them. `phone` and `page` are reassigned by `open`, and every
 * helper reads them at the time of its call. The finger test replaces the ten-node desktop page
 * with a three-node phone, so it has to stay last.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { flowEditorStore } from '#bot-flow/store/flowEditorStore.ts';
import type { FlowHandle } from '#rules/records/botFlow.ts';
import type { Phone } from './kit/browser.ts';
import { prepareGallery } from './kit/gallery.ts';

declare global {
  interface Window {
    flowEditorStore: typeof flowEditorStore;
    startAnew: () => void;
  }
}

let phone: Phone;
let page: Page;

const gallery = prepareGallery();

const desktop = {
  viewport: { width: 1280, height: 800 },
  deviceScaleFactor: 1,
  hasTouch: false,
  isMobile: false,
};

/**
 * Attached is enough: an edge that runs straight has a box without height or width, which
 * Playwright takes for hidden.
 */
const waitForEdges = () => page.locator('.react-flow__edge').first().waitFor({ state: 'attached' });

async function open(nodeCount: number, options = {}) {
  phone = await gallery.openPhone(gallery.addressOf('flow', `?nodes=${nodeCount}`), options);
  page = phone.page;
  await waitForEdges();
}

beforeAll(() => open(10, desktop));
beforeEach(async () => {
  await page.evaluate(() => window.startAnew());
  await waitForEdges();
});
afterAll(() => phone?.close());

const node = (id: string) => page.locator(`.react-flow__node[data-id="${id}"]`);
const output = (id: string, handle: FlowHandle) => node(id).locator(`[data-handleid="${handle}"]`);
const menuEntry = (name: string) => page.getByRole('menuitem', { name, exact: true });
const menu = () => page.getByRole('menu');

/**
 * The flow as the editor would hand it over, read afresh on each call. In this module the name
 * hides the DOM's `document`.
 */
const document = () => page.evaluate(() => window.flowEditorStore.getState().toFlow());
/**
 * Pairs of output and target node, in the order of the flow's edges.
 */
const edgesFrom = async (id: string) =>
  (await document()).edges
    .filter(({ source }) => source === id)
    .map(({ sourceHandle, target }) => [sourceHandle, target]);
const placeOf = async (id: string) => (await document()).nodes.find((other) => other.id === id)?.position;

/**
 * Gives viewport coordinates, which is what the mouse takes. An element that isn't visible has no
 * box, and the error says so instead of letting a later step fail on null.
 */
async function centerOf(target: Locator) {
  const box = await target.boundingBox();
  if (!box) throw new Error('Not on the page');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/**
 * Goes through the midpoint in eight small moves. A single jump would give the page just one move
 * event, too little to tell a drag from a click.
 */
async function drag(from: { x: number; y: number }, to: { x: number; y: number }, button?: 'right') {
  await page.mouse.move(from.x, from.y);
  await page.mouse.down({ button });
  await page.mouse.move((from.x + to.x) / 2, (from.y + to.y) / 2, { steps: 4 });
  await page.mouse.move(to.x, to.y, { steps: 4 });
  await page.mouse.up({ button });
}

/**
 * The style holds the transform of the canvas, so it changes with every pan or zoom.
 */
const viewport = () => page.locator('.react-flow__viewport').getAttribute('style');
const emptyPlace = { x: 640, y: 200 };

test('a node moves by cells, and one undo puts it back', async () => {
  const before = await document();
  const from = await centerOf(node('n1'));
  await drag(from, { x: from.x + 60, y: from.y + 90 });
  const place = (await placeOf('n1'))!;
  expect(place.x).toBeGreaterThan(330);
  // Places are multiples of 22. The remainder of a negative place such as -44 is -0, which
  // `toEqual` tells apart from 0, hence `Math.abs`.
  expect([Math.abs(place.x % 22), Math.abs(place.y % 22)]).toEqual([0, 0]);
  // The drag sent many moves, yet a single undo must restore the whole flow.
  await page.keyboard.press('Control+z');
  expect(await document()).toEqual(before);
});

test('right button: a click opens the menu at the release, a drag pans', async () => {
  await page.mouse.move(emptyPlace.x, emptyPlace.y);
  await page.mouse.down({ button: 'right' });
  // With the button still down it isn't clear yet whether this becomes a pan, so no menu may show.
  expect(await menu().count()).toBe(0);
  await page.mouse.up({ button: 'right' });
  await menuEntry('افزودن نود').waitFor();
  // Nothing has been copied so far, so there is nothing to paste.
  expect(await menuEntry('چسباندن').isDisabled()).toBe(true);
  await page.mouse.click(20, 20);
  await menu().waitFor({ state: 'hidden' });

  const before = await viewport();
  await drag(emptyPlace, { x: 500, y: 300 }, 'right');
  expect(await viewport()).not.toBe(before);
  // The release at the end of a pan must not open the menu, while the plain right click below
  // still has to.
  expect(await menu().count()).toBe(0);
  await page.mouse.click(emptyPlace.x, emptyPlace.y, { button: 'right' });
  await menuEntry('افزودن نود').waitFor();
});

test('copies, pastes and deletes with menus and keys; keys in a text belong to it', async () => {
  await node('n1').click({ button: 'right' });
  await menuEntry('کپی').click();
  await page.mouse.click(emptyPlace.x, emptyPlace.y, { button: 'right' });
  await menuEntry('چسباندن').click();
  await expect.poll(async () => (await document()).nodes.length).toBe(11);
  // No click comes before this key: the pasted node is the selected one, and the count goes from
  // 11 back to 10.
  await page.keyboard.press('Delete');
  expect((await document()).nodes.length).toBe(10);

  const text = page.getByLabel('متن نود بگو').first();
  await text.click();
  await page.keyboard.press('Control+a');
  await page.keyboard.type('سلام');
  // Home puts the caret before the first letter, the second word is typed there, and Delete then
  // removes the letter that follows the caret. Had the canvas taken the key, the node would be
  // gone instead of one letter.
  await page.keyboard.press('Home');
  await page.keyboard.type('وای ');
  await page.keyboard.press('Delete');
  expect((await document()).nodes.find(({ id }) => id === 'n3')?.data).toEqual({ text: 'وای لام' });
});

test('a drag from an output ends on a node, or offers the next one', async () => {
  await drag(await centerOf(output('n2', 'no')), await centerOf(node('n6').locator('.target')));
  await expect.poll(() => edgesFrom('n2')).toContainEqual(['no', 'n6']);
  // The same output is drawn again, this time into the empty canvas, where the menu offers a node
  // to put at its end.
  await drag(await centerOf(output('n2', 'no')), emptyPlace);
  await menu().getByText('بگو', { exact: true }).click();
  const added = (await document()).nodes.at(-1)!;
  // The new node also keeps to the cells: 946 is 43 × 22 and 88 is 4 × 22.
  expect(added).toMatchObject({ type: 'action.say', position: { x: 946, y: 88 } });
  // The list is complete, so the edge from "no" to n6 was replaced and not joined by a second one.
  expect(await edgesFrom('n2')).toEqual([
    ['yes', 'n3'],
    ['no', added.id],
  ]);
  await drag(await centerOf(output('n4', 'random')), emptyPlace);
  await menu().getByText('صبر', { exact: true }).click();
  // Unlike "no", the "random" output keeps the edge it had and gains another.
  expect(await edgesFrom('n4')).toHaveLength(2);
});

test('draws edges with the older name of "random", and every node that undo and redo bring', async () => {
  await page.evaluate(() => {
    const { toFlow, load, addNode, undo, redo } = window.flowEditorStore.getState();
    const flow = toFlow();
    // Rewrites the outputs to other handle names. Only the edge of n4 survives the filter below,
    // so a drawn path can be no other.
    const edges = flow.edges.map((edge) => ({
      ...edge,
      sourceHandle: edge.source === 'n4' ? 'fixed' : 'out',
    }));
    load({ ...flow, edges: edges.filter(({ source }) => source === 'n4') as typeof flow.edges });
    // The count goes 10, 11, 12, then back to 10 with two undos and to 11 with the redo, which
    // brings the first added node again.
    addNode('action.say', { x: 990, y: 220 });
    addNode('action.wait', { x: 990, y: 330 });
    undo();
    undo();
    redo();
  });
  expect(await edgesFrom('n4')).toEqual([['fixed', 'n5']]);
  await page.locator('.react-flow__edge-path').waitFor();
  // The store knows the node already; this waits until the canvas has drawn it as well.
  await node((await document()).nodes.at(-1)!.id).waitFor();
  await node('n4').click();
  await page.keyboard.press('Control+z');
  await expect.poll(() => page.locator('.react-flow__node').count()).toBe(10);
});

test('outputs are also wired by two clicks', async () => {
  await output('n2', 'no').click();
  await node('n6').locator('.target').click();
  await expect.poll(() => edgesFrom('n2')).toContainEqual(['no', 'n6']);
});

test('a finger pans, moves nodes and adds them', async () => {
  await phone.close();
  await open(3);
  // Playwright's touchscreen can only tap, so swipes are sent as raw touch events through the
  // browser's debugging protocol.
  const client = await page.context().newCDPSession(page);
  // The protocol wants an empty list of points when the finger lifts.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0, y = 0) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] });
  // `x` and `y` are the distance and not the destination: from (200, 200) by (60, 80), the first
  // of five moves goes to (212, 216).
  async function swipe(from: { x: number; y: number }, x: number, y: number) {
    await touch('touchStart', from.x, from.y);
    for (let step = 1; step <= 5; step += 1)
      await touch('touchMove', from.x + (x * step) / 5, from.y + (y * step) / 5);
    await touch('touchEnd');
  }
  const before = await viewport();
  await swipe({ x: 200, y: 200 }, 60, 80);
  await expect.poll(viewport).not.toBe(before);
  // The same gesture as the pan above, but begun on a node, moves that node.
  await swipe(await centerOf(node('n1')), 10, 60);
  await expect.poll(async () => (await placeOf('n1'))?.y).toBeGreaterThan(40);
  // A tap on the empty canvas opens the menu of nodes, without a right button or a long press.
  await page.touchscreen.tap(200, 150);
  await menu().getByText('صبر', { exact: true }).tap();
  await expect.poll(async () => (await document()).nodes.length).toBe(4);
});
