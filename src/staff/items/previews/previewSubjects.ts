import { itemImages } from '#cosmetics/itemImages.ts';
import { type SkinPreviewSubject, skinPreviewSubjects } from '#rules/characterSkins.ts';
import { chessDefaultItem, listCatalogueItems } from '#rules/items.ts';

/** A chess set, whose picture is among the media. */
export interface ItemPreviewSubject {
  id: string;
  name: string;
  fileName: string;
  previewUrl: string;
  /** The picture's `id` in the media manifest. */
  previewAssetId: string;
}

export type PreviewSubject = ItemPreviewSubject | SkinPreviewSubject;

export const isSkinSubject = (subject: PreviewSubject): subject is SkinPreviewSubject => 'skinId' in subject;

/** Everything whose shop picture can be exported; `items` have the names that staff gave. */
export function listPreviewSubjects(items: readonly { id: string; name: string }[]): PreviewSubject[] {
  const chessItems = [chessDefaultItem, ...listCatalogueItems(chessDefaultItem.gameSlug)];
  return [
    ...chessItems.map(({ assetKey, id, name }) => ({
      id,
      name: items.find((item) => item.id === id)?.name ?? name,
      fileName: `${id}.png`,
      previewUrl: itemImages[id] ?? '',
      previewAssetId: `src/assets/shop/chess/${assetKey}`,
    })),
    ...skinPreviewSubjects(),
  ];
}
