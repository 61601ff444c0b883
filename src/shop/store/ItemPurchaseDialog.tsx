/*
 * Asks for confirmation and then buys one item with gems. On success the new gem count goes into
 * the session store, the dialog closes and the item is queued for its effect, all before the
 * cached items and the profile are refreshed. A failure leaves the dialog open and refreshes only
 * the shop's items. During the request the dialog can't be dismissed and its button is disabled.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postShopGameItemPurchase } from '#core/rest/shop.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { isCharacterItem } from '#rules/characterSkins.ts';
import { gameLabel } from '#rules/gameLabels.ts';
import type { ShopItem } from '#rules/records/shop.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { itemEffectQueueStore } from '../reveal/itemEffectQueueStore.ts';
import { CharacterStage } from './CharacterStage.tsx';
import { GemPrice } from './GemPrice.tsx';
import { SaleItemPicture } from './SaleItemPicture.tsx';

interface ItemPurchaseDialogProps {
  open: boolean;
  onClose: () => void;
  /**
   * Null until an item has been chosen; the dialog then has no content.
   */
  item: ShopItem | null;
}

/** Asks before an item is bought with gems. */
export function ItemPurchaseDialog({ open, onClose, item }: ItemPurchaseDialogProps) {
  const cache = useQueryClient();
  const purchase = useMutation({
    // The price the user has seen is sent along with the id. The token is read when the request
    // starts, not when the dialog renders.
    mutationFn: ({ id, priceGems }: ShopItem) => postShopGameItemPurchase(readSessionToken(), id, priceGems),
    onSuccess: async ({ newGemCount, itemId, name, gameSlug, slot }) => {
      // The response carries the new total, so the count is replaced and not calculated here from
      // the price.
      sessionStore.getState().updateUser({ gem: newGemCount });
      onClose();
      itemEffectQueueStore.getState().enqueue({ id: itemId, name, gameSlug, slot });
      // This key is a prefix, so it also covers the list under game-items and shop. Because both
      // refreshes are awaited, the mutation stays pending until they have settled, and the buy
      // button stays disabled that long.
      await cache.invalidateQueries({ queryKey: ['game-items'] });
      await cache.invalidateQueries({ queryKey: ['profile'] });
    },
    onError: (error) => {
      showFailure(error, 'خطا در خرید آیتم');
      // Staff may have changed the price meanwhile, or taken the item from sale.
      return cache.invalidateQueries({ queryKey: ['game-items', 'shop'] });
    },
  });
  const isCharacter = item !== null && isCharacterItem(item);

  return (
    <AppDialog
      open={open}
      onClose={onClose}
      title="تأیید خرید آیتم"
      dismissible={!purchase.isPending}
      contentClassName={isCharacter ? 'character-dialog' : undefined}
    >
      {item && (
        <>
          <p className="mb-3 text-center font-extrabold">آیا از خرید این آیتم مطمئن هستید؟</p>
          {isCharacter ? <CharacterStage item={item} /> : <PlainItem item={item} />}
          <Button3D
            text="خرید"
            color="green"
            width="100%"
            className="mt-3"
            disabled={purchase.isPending}
            onClick={() => {
              // Signed-out users get a toast, and no request is sent.
              if (readSessionToken()) purchase.mutate(item);
              else showToast('برای خرید ابتدا وارد شوید');
            }}
          />
        </>
      )}
    </AppDialog>
  );
}

function PlainItem({ item }: { item: ShopItem }) {
  // Characters are shown on the stage instead, so a skin that arrives here is not a character.
  const isLarge = item.slot === 'pitch' || item.slot === 'skin';
  return (
    <div className="flex items-center gap-4 rounded-2xl bg-white/70 p-3">
      <span className="item-plinth">
        <SaleItemPicture item={item} size={isLarge ? 112 : 96} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block text-lg leading-7 font-extrabold">{item.name}</span>
        <span className="block text-sm font-bold text-ink/70">{gameLabel(item.gameSlug)}</span>
        <span className="mt-2 inline-block rounded-full bg-ink px-3 py-0.5 text-lg font-extrabold text-white">
          <GemPrice gems={item.priceGems} size={22} />
        </span>
      </span>
    </div>
  );
}
