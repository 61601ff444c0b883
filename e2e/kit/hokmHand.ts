/*
 * Sets up a Hokm position and plays a card from it by touch. `dealHokm` makes the server state;
 * `dragCard` picks a card by the rules, works out where the layout draws it and pulls it up with a
 * finger. The hand and trick passed in must be those on the screen, since the position is computed
 * from them and not read from the canvas.
 */
import type { Page } from 'playwright-core';
import {
  createHokmLayout,
  liftedRise,
  myCardPose,
  openHandScale,
  playableRise,
} from '#features/game/hokm-pasoor/layout.ts';
import {
  createHokmDeck,
  getPlayableHokmCards,
  type HokmCard,
  type HokmTrickPlay,
  sortHokmHand,
} from '#rules/hokm/cards.ts';
import { cardKey } from '#rules/sharedRules.ts';
import type { HokmServerState } from '#server/games/hokm/hokm.ts';
import { drawFinger } from './finger.ts';
import { turnFrom } from './layableTable.ts';

/** Everybody has 13 cards, and this player plays the first one. */
export function dealHokm(state: HokmServerState, leaderId: string): HokmServerState {
  const players = state.players.map((player) => ({ ...player, handCount: 13 }));
  // Deals round the table: seat 1 gets the cards at 1, 5, 9 and so on, so no card is dealt twice.
  const handOf = (seat: number) => createHokmDeck().filter((_, index) => index % 4 === seat);
  return {
    ...state,
    ...turnFrom(Date.now()),
    phase: 'playing',
    trumpSuit: 'hearts',
    players,
    hands: Object.fromEntries(players.map(({ id }, seat) => [id, handOf(seat)])),
    deck: [],
    deckCount: 0,
    currentTrick: [],
    lastPlay: null,
    trickLeaderUserId: null,
    currentTurnUserId: leaderId,
    tricksWonByTeam: { red: 0, blue: 0 },
  };
}

/** Position of a card's visible part in the open hand. */
async function findCard(page: Page, hand: readonly HokmCard[], card: HokmCard, isLifted: boolean) {
  const box = await page.locator('.hokm-canvas canvas').boundingBox();
  if (!box) throw new Error('There is no table');
  const layout = createHokmLayout(box.width, box.height, 1);
  // Compared by key, as the sorted hand may hold other objects. The index must count in the sorted
  // order in which the cards lie.
  const index = sortHokmHand(hand).findIndex((held) => cardKey(held) === cardKey(card));
  const { angle, x, y } = myCardPose(layout, true, index, hand.length);
  const turn = (angle * Math.PI) / 180;
  // Aims left of the pose's point, because the next card may cover the rest. The offset turns with
  // the card: 20 pixels at 30 degrees become about 17 left and 10 up.
  const aside = -0.4 * layout.myCardW * openHandScale;
  const rise = playableRise(layout) + (isLifted ? liftedRise(layout) : 0);
  return { x: box.x + x + aside * Math.cos(turn), y: box.y + y - rise + aside * Math.sin(turn) };
}

export interface CardDrag {
  /** In CSS pixels; by default enough to play the card. */
  distance?: number;
  /** True if an earlier tap has lifted the card. */
  isLifted?: boolean;
  /**
   * Runs after the last movement, before the finger is lifted and the card let go.
   */
  whileHeld?: () => Promise<void>;
}

/** Drags the first allowed card of an open hand upward. */
export async function dragCard(
  page: Page,
  hand: readonly HokmCard[],
  trick: readonly HokmTrickPlay[],
  { distance = 160, isLifted = false, whileHeld }: CardDrag = {},
): Promise<HokmCard> {
  const [card] = getPlayableHokmCards(hand, trick);
  if (!card) throw new Error('There is no card to play');
  const start = await findCard(page, hand, card, isLifted);
  // Screen y grows downward, so a start at (200, 600) ends at (210, 440) by default.
  await drawFinger(page, start, { x: start.x + 10, y: start.y - distance }, whileHeld);
  return card;
}
