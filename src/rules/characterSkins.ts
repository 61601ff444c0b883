import { defaultTableArenaSkinItem, findCatalogueItem, listCatalogueItems } from './items.ts';

export const tableArenaSkinIdPrefix = 'table_arena_skin_';

/** Ids of the 3D characters, in the shop's order. Each has a model "<id>_rigged.glb". */
export const tableArenaSkinIds: readonly string[] = listCatalogueItems('table_arena')
  .filter((item) => item.slot === 'skin')
  .map((item) => item.assetKey);

/** The "skin" items of one game are 3D characters; all games with characters show the one chosen there. */
export const isCharacterItem = ({ gameSlug, slot }: { gameSlug: string; slot: string }) =>
  slot === 'skin' && gameSlug === defaultTableArenaSkinItem.gameSlug;

/** The character of a shop item; null for the default body. */
export function skinIdOfItem(itemId: string | null | undefined): string | null {
  if (!itemId) return null;
  const key = findCatalogueItem(itemId)?.assetKey ?? itemId;
  if (tableArenaSkinIds.includes(key)) return key;
  const suffix = itemId.startsWith(tableArenaSkinIdPrefix) ? itemId.slice(tableArenaSkinIdPrefix.length) : '';
  return tableArenaSkinIds.includes(suffix) ? suffix : null;
}

/** A character whose shop picture can be rendered. */
export interface SkinPreviewSubject {
  /** Shop item id. */
  id: string;
  name: string;
  fileName: string;
  skinId: string | null;
}

export function skinPreviewSubjects(): SkinPreviewSubject[] {
  const skins = listCatalogueItems('table_arena').filter((item) => item.slot === 'skin');
  return [defaultTableArenaSkinItem, ...skins].map(({ id, name }) => ({
    id,
    name,
    fileName: `${id}.png`,
    skinId: skinIdOfItem(id),
  }));
}
