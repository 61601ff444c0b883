/*
 * Lists the items sold for gems and opens the purchase dialog for the one that was pressed. State
 * holds only the id, and the item is looked up in the newest query data, so an open dialog follows
 * a refetched price and closes when its item leaves the list. A failure is shown only when there
 * are no items to display.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { getShopGameItems } from '#core/rest/shop.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { ShopItem } from '#rules/records/shop.ts';
import { dialogOnDemand } from '#ui/onDemand.tsx';
import { ListFailure } from '#ui/panels/ListNote.tsx';
import { ItemCard } from './ItemCard.tsx';

const ItemPurchaseDialog = dialogOnDemand(() =>
  import('./ItemPurchaseDialog.tsx').then((module) => module.ItemPurchaseDialog),
);

export function ItemsForSale() {
  const isSignedIn = useIsSignedIn();
  const {
    data: items = [],
    error,
    refetch,
  } = useQuery({
    queryKey: ['game-items', 'shop'],
    queryFn: () => getShopGameItems(readSessionToken()),
    enabled: isSignedIn,
  });
  const [selectedId, setSelectedId] = useState<string | null>(null);
  const selected = items.find(({ id }) => id === selectedId) ?? null;
  /** Keeps the content while the dialog closes. */
  const [shown, setShown] = useState<ShopItem | null>(null);
  // Setting state while rendering makes React render again at once. The comparison ends this after
  // one round, because shown then equals selected.
  if (selected && selected !== shown) setShown(selected);

  return (
    <>
      {error && items.length === 0 && (
        <ListFailure
          title="بارگذاری آیتم‌ها ناموفق بود."
          message={error.message}
          onRetry={() => void refetch()}
        />
      )}
      <ul className="store-grid">
        {items.map((item) => (
          <li key={item.id}>
            <ItemCard item={item} onClick={() => setSelectedId(item.id)} />
          </li>
        ))}
      </ul>
      <ItemPurchaseDialog open={selected !== null} onClose={() => setSelectedId(null)} item={shown} />
    </>
  );
}
