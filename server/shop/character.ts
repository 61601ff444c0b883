import { defaultTableArenaSkinItem, listCatalogueItems } from '#rules/items.ts';
import type { ServerContext } from '../context.ts';
import type { User } from '../store/accounts.ts';
import { selectedItem } from './items.ts';

const { gameSlug, slot } = defaultTableArenaSkinItem;

/**
 * Shop item of the 3D character with which this user enters a match, in whatever game; null for the default body. Bots
 * choose a new one each time.
 */
export function chooseCharacter(context: ServerContext, user: Readonly<User>): string | null {
  if (!user.bot) return selectedItem(context, user.id, gameSlug, slot);
  const characters = listCatalogueItems(gameSlug).filter((item) => item.slot === slot);
  return characters[Math.floor(context.random() * (characters.length + 1))]?.id ?? null;
}
