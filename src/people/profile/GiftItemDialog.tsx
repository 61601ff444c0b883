/*
 * Lets the user pick one of his own items and send it to another player. Choosing an item only
 * stores it as the selection, which opens GiftConfirmation above the list; confirming there runs
 * the mutation. After success the new gem count is stored and the affected queries are refreshed
 * before both dialogs close. While the gift is pending, neither dialog can be dismissed.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { getShopGameItems, postShopGameItemGift } from '#core/rest/shop.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken, sessionStore } from '#core/session/store.ts';
import { ItemPicture } from '#cosmetics/ItemPicture.tsx';
import { gameLabel } from '#rules/gameLabels.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ShopItem } from '#rules/records/shop.ts';
import { playClickSound } from '#ui/buttons/clickSound.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogFailure } from '#ui/dialogs/DialogFailure.tsx';
import { DialogNote } from '#ui/dialogs/DialogNote.tsx';
import { GiftConfirmation } from './GiftConfirmation.tsx';

interface GiftItemDialogProps {
  open: boolean;
  receiverId: UserId;
  receiverName: string;
  onClose: () => void;
}

/**
 * First parts of query keys. Invalidation matches by prefix, so 'game-items' also covers the list
 * of this dialog, and 'direct-chat' covers every cached conversation.
 */
const changedByGifts = ['game-items', 'profile', 'friends', 'direct-chat'];

export function GiftItemDialog({ open, receiverId, receiverName, onClose }: GiftItemDialogProps) {
  const cache = useQueryClient();
  const isSignedIn = useIsSignedIn();
  const [selected, setSelected] = useState<ShopItem | null>(null);
  // Drops the selection when the parent closes the dialog, as the confirmation would otherwise
  // stay open by itself. Setting state during render is allowed here because the condition is
  // false on the next pass.
  if (!open && selected) setSelected(null);

  const items = useQuery({
    queryKey: ['game-items', 'shop'],
    // The token is read when the request starts, so a refetch uses the current one rather than
    // that of an earlier render.
    queryFn: () => getShopGameItems(readSessionToken()),
    enabled: open && isSignedIn,
  });
  const gift = useMutation({
    mutationFn: (itemId: string) => postShopGameItemGift(readSessionToken(), itemId, receiverId),
    onSuccess: async ({ newGemCount, itemName }) => {
      // The balance comes from the server's answer and is not calculated here, so it is right even
      // if gems changed elsewhere.
      sessionStore.getState().updateUser({ gem: newGemCount });
      showToast(`آیتم «${itemName}» ارسال شد.`, 'success');
      // Awaiting the refetches keeps the mutation pending, and with it the dialogs locked, until
      // the lists on screen are up to date. Only then is the selection cleared and the dialog
      // closed.
      await Promise.all(changedByGifts.map((key) => cache.invalidateQueries({ queryKey: [key] })));
      setSelected(null);
      onClose();
    },
    // The selection is kept after a failure, so the confirmation stays open for another try or a
    // cancel.
    onError: (error) => showFailure(error, 'ارسال آیتم ناموفق بود.'),
  });
  // The request returns shop items with an owned flag, and only owned ones can be given. The list
  // is also empty while loading or after an error, which is why the note about having no items
  // waits for isSuccess.
  const owned = items.data?.filter((item) => item.owned) ?? [];

  return (
    <>
      <AppDialog
        open={open}
        onClose={onClose}
        title="هدیه آیتم"
        layer="upperDialog"
        dismissible={!gift.isPending}
      >
        <p className="text-center font-bold">آیتمی را برای ارسال به {receiverName} انتخاب کنید.</p>
        <p className="mb-3 text-center text-sm font-bold text-ember">۱۰ جم کم می‌شود.</p>
        {items.isPending && <DialogNote text="در حال بارگذاری…" />}
        {items.error && (
          <DialogFailure
            text="بارگذاری آیتم‌ها ناموفق بود."
            error={items.error}
            onRetry={() => void items.refetch()}
          />
        )}
        {items.isSuccess && owned.length === 0 && <DialogNote text="هنوز آیتمی برای هدیه دادن ندارید." />}
        <ul className="gift-items">
          {owned.map((item) => (
            <li key={item.id} className="min-w-0">
              <button
                type="button"
                disabled={gift.isPending}
                className="press w-full text-center"
                onClick={() => {
                  playClickSound();
                  setSelected(item);
                }}
              >
                <span className="cover-tile block">
                  <ItemPicture item={item} />
                </span>
                <span className="mt-1 line-clamp-2 text-xs font-bold">{item.name}</span>
                <span className="block truncate text-[11px] text-ink/70">{gameLabel(item.gameSlug)}</span>
              </button>
            </li>
          ))}
        </ul>
      </AppDialog>
      <GiftConfirmation
        item={selected}
        receiverName={receiverName}
        isSending={gift.isPending}
        onCancel={() => setSelected(null)}
        onConfirm={(item) => gift.mutate(item.id)}
      />
    </>
  );
}
