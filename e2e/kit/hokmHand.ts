import type { Page } from 'playwright-core';
import { createHokmLayout, myCardPose, openHandScale } from '#features/game/hokm-pasoor/layout.ts';
import {
  getPlayableHokmCards,
  type HokmCard,
  type HokmTrickPlay,
  sortHokmHand,
} from '#runtime/rules/hokm/cards.ts';
import { cardKey } from '#runtime/rules/sharedRules.ts';
import { drawFinger } from './finger.ts';

/** Where a finger finds a card of an open hand: on the part that its neighbour leaves free. */
async function findCard(page: Page, hand: readonly HokmCard[], card: HokmCard) {
  const box = await page.locator('.hokm-canvas canvas').boundingBox();
  if (!box) throw new Error('There is no table');
  const layout = createHokmLayout(box.width, box.height, 1);
  const index = sortHokmHand(hand).findIndex((held) => cardKey(held) === cardKey(card));
  const { angle, x, y } = myCardPose(layout, true, index, hand.length);
  const turn = (angle * Math.PI) / 180;
  const aside = -0.4 * layout.myCardW * openHandScale;
  return { x: box.x + x + aside * Math.cos(turn), y: box.y + y + aside * Math.sin(turn) };
}

/** Drags the first allowed card of an open hand upward, by default far enough to play it. */
export async function dragCard(
  page: Page,
  hand: readonly HokmCard[],
  trick: readonly HokmTrickPlay[],
  distance = 160,
  whileHeld?: () => Promise<void>,
): Promise<HokmCard> {
  const [card] = getPlayableHokmCards(hand, trick);
  if (!card) throw new Error('There is no card to play');
  const start = await findCard(page, hand, card);
  await drawFinger(page, start, { x: start.x + 10, y: start.y - distance }, whileHeld);
  return card;
}
