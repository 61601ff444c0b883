import { mediaUrl } from '#media/mediaUrl.ts';
import { defaultSlotPictures, itemPictures } from '#rules/itemPictures.ts';
import { defaultCardsItemId } from '#rules/items.ts';
import { gameCoverUrl } from './gameCovers.ts';

/** Picture URL by item id. */
export const itemImages: Partial<Record<string, string>> = Object.fromEntries([
  ...Object.entries(itemPictures).map(([itemId, source]) => [itemId, mediaUrl(source)]),
  [defaultCardsItemId, mediaUrl(defaultSlotPictures.cards)],
]);

export function itemImageOrCover(item: { id: string; gameSlug: string }): string {
  return itemImages[item.id] ?? gameCoverUrl(item.gameSlug);
}

/** Picture of a slot without a selected item. */
export function defaultItemImage(slot: string): string {
  const pictures: Partial<Record<string, keyof typeof defaultSlotPictures>> = {
    pitch: 'pitch',
    cards: 'cards',
    skin: 'skin',
  };
  return mediaUrl(defaultSlotPictures[pictures[slot] ?? 'disc']);
}
