/*
 * Maps a game's slug to the item slots its players can fill, with Persian titles, a default look
 * for each and a hint about the shop. The choices are built once when the module loads, and
 * gameItemChoices picks among them.
 */
import { defaultItemImage, itemImages } from '#cosmetics/itemImages.ts';
import { chessDefaultItem, defaultTableArenaSkinItem, type ItemSlot } from '#runtime/rules/items.ts';

/** Its "skin" items are 3D characters. */
export const isCharacterSkinGame = (gameSlug: string) => gameSlug === defaultTableArenaSkinItem.gameSlug;

export interface ItemChoice {
  slot: ItemSlot;
  title: string;
  /** The look that everybody has. */
  defaultName: string;
  defaultImage: string;
}

const choice = (slot: ItemSlot, title: string, defaultName: string): ItemChoice => ({
  slot,
  title,
  defaultName,
  defaultImage: defaultItemImage(slot),
});

const cardsChoice = choice('cards', 'انتخاب تم کارت', 'دسته پیش‌فرض');
const characterChoice = choice('skin', 'انتخاب کاراکتر', 'کاراکتر پیش‌فرض');
const footballChoices = [
  choice('disc', 'انتخاب مهره', 'مهره پیش‌فرض'),
  choice('pitch', 'انتخاب زمین', 'زمین پیش‌فرض'),
];
/**
 * Built by hand because chess uses the "skin" slot with its own default item. The slot's general
 * picture stands in if that item has none in itemImages.
 */
const chessChoice: ItemChoice = {
  slot: 'skin',
  title: 'انتخاب ظاهر شطرنج',
  defaultName: chessDefaultItem.name,
  defaultImage: itemImages[chessDefaultItem.id] ?? defaultItemImage('skin'),
};

interface GameItemChoices {
  choices: readonly ItemChoice[];
  /** What the shop has for players who own nothing; null where the choice is always offered. */
  shopHint: string | null;
}

export function gameItemChoices(gameSlug: string): GameItemChoices {
  if (gameSlug === chessDefaultItem.gameSlug) return { choices: [chessChoice], shopHint: null };
  if (gameSlug === 'hokm_pasoor') {
    return { choices: [cardsChoice], shopHint: 'از فروشگاه می‌توانید تم کارت بخرید.' };
  }
  if (isCharacterSkinGame(gameSlug)) {
    return { choices: [characterChoice], shopHint: 'از فروشگاه می‌توانید کاراکتر بخرید.' };
  }
  // The fallback for any slug not matched above, so a game with other slots needs its own branch
  // before this line.
  return { choices: footballChoices, shopHint: 'از فروشگاه می‌توانید مهره و زمین بخرید.' };
}
