import {
  loadImageCanvas,
  peekImageCanvas,
  putImageCanvas,
  setImageCanvasOverride,
} from '#media/assetManager.ts';
import { gameMediaUrl } from '#media/gameMediaUrl.ts';
import { cardKey } from '#rules/sharedRules.ts';

interface Card {
  rank: string;
  suit: string;
}

interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

const keyPrefix = 'hokm-pasoor-card:';
const classicAtlas = gameMediaUrl('src/features/game/hokm-pasoor/download/images/cards-1.png');

const cardSkinAtlases: Partial<Record<string, string>> = {
  hokm_pasoor_cards_classic: classicAtlas,
  hokm_pasoor_cards_royal: gameMediaUrl('src/features/game/hokm-pasoor/download/images/cards-2.png'),
  hokm_pasoor_cards_midnight: gameMediaUrl('src/features/game/hokm-pasoor/download/images/cards-3.png'),
};

/** Suits and ranks in the order of the atlas. */
const suits = ['clubs', 'diamonds', 'hearts', 'spades'];
const ranks = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'];

/** Pixels of the atlas: nine cells a row, each with a card inside a transparent margin. */
const cell = { width: 164, height: 224, margin: 12, perRow: 9 };
const cardSize = { width: 140, height: 200 };
const backNumber = 52;
const suitIconsNumber = 53;

/** Item id of the skin that the key functions return; null for the classic cards. */
let currentSkin: string | null = null;
const canvases = new Map<string, HTMLCanvasElement>();
const preparations = new Map<string, Promise<void>>();

const skinKey = () => currentSkin ?? 'default';
const assetKey = (name: string) => `${keyPrefix}${skinKey()}:${name}`;

export function setCardSkin(itemId: string | null | undefined) {
  currentSkin = itemId && cardSkinAtlases[itemId] ? itemId : null;
}

export const cardFaceAssetKey = (card: Card) => assetKey(cardKey(card));
export const cardBackAssetKey = () => assetKey('card_back');
export const cardSuitAssetKey = (suit: string) => assetKey(`suit_${suit}`);

export function cardArea(number: number): Area {
  return {
    x: (number % cell.perRow) * cell.width + cell.margin,
    y: Math.floor(number / cell.perRow) * cell.height + cell.margin,
    ...cardSize,
  };
}

/** The four suit icons share the last cell, two by two, 6 px from its edge and 4 px apart. */
export function suitIconArea(suitNumber: number): Area {
  const card = cardArea(suitIconsNumber);
  const [width, height] = [62, 92];
  return {
    x: card.x + 6 + (suitNumber % 2) * (width + 4),
    y: card.y + 6 + Math.floor(suitNumber / 2) * (height + 4),
    width,
    height,
  };
}

function cut(atlas: HTMLCanvasElement, { x, y, width, height }: Area): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('2D canvas unavailable');
  context.imageSmoothingQuality = 'high';
  context.drawImage(atlas, x, y, width, height, 0, 0, width, height);
  return canvas;
}

async function cutAtlas(skin: string) {
  const atlas = await loadImageCanvas(cardSkinAtlases[skin] ?? classicAtlas);
  const store = (name: string, area: Area) => canvases.set(`${keyPrefix}${skin}:${name}`, cut(atlas, area));
  for (const [suitNumber, suit] of suits.entries()) {
    for (const [rankNumber, rank] of ranks.entries()) {
      store(cardKey({ rank, suit }), cardArea(suitNumber * ranks.length + rankNumber));
    }
    store(`suit_${suit}`, suitIconArea(suitNumber));
  }
  store('card_back', cardArea(backNumber));
}

/**
 * Cuts a skin into one canvas for each card, which boards draw by asset key. Without an argument it uses the current
 * skin.
 */
export async function prepareCardAtlas(itemId?: string | null): Promise<void> {
  if (itemId !== undefined) setCardSkin(itemId);
  const skin = skinKey();
  let preparation = preparations.get(skin);
  if (!preparation) {
    preparation = cutAtlas(skin);
    preparations.set(skin, preparation);
    preparation.catch(() => preparations.delete(skin));
  }
  await preparation;
  // Repeated at every call, because the asset manager drops a game's canvases after its match.
  for (const [key, canvas] of canvases) {
    if (key.startsWith(`${keyPrefix}${skin}:`) && !peekImageCanvas(key)) putImageCanvas(key, canvas);
  }
}

/**
 * A board may ask for a card of a skin that was not prepared: the skin is then prepared and becomes the current one.
 */
setImageCanvasOverride(async (key) => {
  if (!key.startsWith(keyPrefix)) return false;
  const skin = key.slice(keyPrefix.length).split(':')[0] ?? '';
  await prepareCardAtlas(skin === 'default' ? null : skin);
  return canvases.has(key);
});
