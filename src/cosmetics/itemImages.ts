import { isMediaSource, type MediaSource, mediaUrl } from '#media/mediaUrl.ts';
import { defaultSlotPictures, itemPictures, largePictureOf } from '#rules/itemPictures.ts';
import { defaultCardsItemId } from '#rules/items.ts';
import { gameCoverUrl } from './gameCovers.ts';

const itemSources: Record<string, MediaSource> = {
  ...itemPictures,
  [defaultCardsItemId]: defaultSlotPictures.cards,
};

/** Picture URL by item id. */
export const itemImages: Partial<Record<string, string>> = Object.fromEntries(
  Object.entries(itemSources).map(([itemId, source]) => [itemId, mediaUrl(source)]),
);

/** URL of an item's picture for large views, which is not among the media loaded at the start. */
export function largeItemImage(itemId: string): string | undefined {
  const source = largePictureOf(itemSources[itemId] ?? '');
  return isMediaSource(source) ? mediaUrl(source) : undefined;
}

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
