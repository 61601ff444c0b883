/*
 * Shows a dialog in which a player picks cosmetic items for one game, slot by slot. The slots come
 * from the game's own entry, while the owned items and current selections come from an inventory
 * query. A pick goes out through a mutation whose success invalidates that query, so the pickers
 * learn the new selection from refetched data and not from local state. The body is in one of four
 * exclusive states: failure, loading, the shop hint, or a picker per slot.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useStore } from 'zustand';
import type { GameItemChoices } from '#board-kit/gameLobby.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getShopGameItemsInventory, postShopGameItemsSelect } from '#core/rest/shop.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { findGame } from '#features/game/games.ts';
import type { ItemSlot } from '#rules/items.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { GameItemPicker } from './GameItemPicker.tsx';

/**
 * Used when the game is not found or has no items. With no choices and no hint, the dialog body is
 * empty once the inventory has loaded.
 */
const noItems: Omit<GameItemChoices, 'label'> = { choices: [], shopHint: null };

interface GameItemsDialogProps {
  open: boolean;
  onClose: () => void;
  /** The room's game. */
  roomSlug: string;
}

/** Selects the player's cosmetic items for this game. */
export function GameItemsDialog({ open, onClose, roomSlug }: GameItemsDialogProps) {
  // A game whose items are stored under another slug names it here; otherwise the room's slug
  // serves. The query and the mutation must use the same one, or a pick would not show up in the
  // inventory.
  const { choices, gameSlug = roomSlug, shopHint } = findGame(roomSlug)?.items ?? noItems;
  // Part of the query key, so that another account does not get the previous user's cached
  // inventory.
  const userId = useStore(sessionStore, ({ user }) => user?.id);
  const cache = useQueryClient();
  const {
    data: inventory,
    error,
    refetch,
  } = useQuery({
    queryKey: ['game-items', 'inventory', gameSlug, userId],
    // The token is read when the request runs, so a retry or refetch uses the current one.
    queryFn: () => getShopGameItemsInventory(readSessionToken(), gameSlug),
    enabled: open,
  });
  const selection = useMutation({
    mutationFn: (item: { slot: ItemSlot; itemId: string | null }) =>
      postShopGameItemsSelect(readSessionToken(), { gameSlug, ...item }),
    onSuccess: async () => {
      // The short key is a prefix and matches the inventories of all games. Awaiting it keeps the
      // mutation pending until the active query has refetched, so the pickers stay in their
      // pending state until the new selection is there.
      await cache.invalidateQueries({ queryKey: ['game-items'] });
      showToast('آیتم انتخاب شد', 'success');
    },
    onError: (error) => showFailure(error, 'خطا در انتخاب آیتم'),
  });

  return (
    <AppDialog open={open} onClose={onClose} title="آیتم‌های بازی">
      {!inventory && error && (
        <DialogFailure text="بارگذاری آیتم‌ها ناموفق بود." error={error} onRetry={() => void refetch()} />
      )}
      {!inventory && !error && <p className="py-10 text-center font-bold text-ink/70">در حال بارگذاری…</p>}
      {inventory && shopHint && inventory.items.length === 0 && (
        <div className="py-3 text-center">
          <h3 className="font-display text-xl">هنوز آیتمی برای این بازی نخریده‌اید.</h3>
          <p className="mt-1 font-medium text-ink/70">{shopHint}</p>
          <div className="mt-4 flex justify-center gap-6">
            {choices.map(({ slot, defaultImage, defaultName }) => (
              <AssetImage
                key={slot}
                src={defaultImage}
                alt={defaultName}
                draggable={false}
                className="item-picture h-32 object-contain"
              />
            ))}
          </div>
        </div>
      )}
      {inventory && (!shopHint || inventory.items.length > 0) && (
        <div className="flex flex-col gap-5">
          {choices.map((choice) => (
            <GameItemPicker
              key={choice.slot}
              choice={choice}
              ownedItems={inventory.items.filter((item) => item.slot === choice.slot)}
              selectedItemId={inventory.selections[choice.slot] ?? null}
              isPending={selection.isPending}
              onSelect={(itemId) => selection.mutate({ slot: choice.slot, itemId })}
            />
          ))}
        </div>
      )}
    </AppDialog>
  );
}
