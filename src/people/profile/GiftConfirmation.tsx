/*
 * Asks for a last confirmation before an item is given away. It holds no state: the parent opens
 * it by passing an item, reports progress through isSending, and closes it by passing null again.
 */
import { ItemPicture } from '#cosmetics/ItemPicture.tsx';
import type { ShopItem } from '#rules/records/shop.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface GiftConfirmationProps {
  /** Null while the dialog is closed. */
  item: ShopItem | null;
  receiverName: string;
  /**
   * While true, both buttons are disabled and the dialog cannot be dismissed, so a gift is not
   * sent twice or abandoned halfway.
   */
  isSending: boolean;
  onCancel: () => void;
  /**
   * Gets the item that was on display, so the caller need not check its own nullable selection
   * again.
   */
  onConfirm: (item: ShopItem) => void;
}

export function GiftConfirmation({
  item,
  receiverName,
  isSending,
  onCancel,
  onConfirm,
}: GiftConfirmationProps) {
  // One value controls both the open state and the content, so the dialog cannot be open without
  // an item.
  return (
    <AppDialog
      open={item !== null}
      onClose={onCancel}
      title="ارسال هدیه"
      avatarType={3}
      layer="topDialog"
      dismissible={!isSending}
    >
      {item && (
        <>
          <div className="cover-tile mx-auto w-28">
            <ItemPicture item={item} />
          </div>
          <p className="mt-3 text-center text-lg font-extrabold">آیا مطمئن هستید؟</p>
          <p className="text-center font-bold">
            آیتم «{item.name}» برای {receiverName} ارسال می‌شود.
          </p>
          <p className="text-center text-sm font-bold text-ember">۱۰ جم کم می‌شود.</p>
          <div className="mt-4 grid grid-cols-2 gap-3">
            <Button3D text="خیر" width="100%" disabled={isSending} onClick={onCancel} />
            <Button3D
              color="green"
              width="100%"
              text={isSending ? 'در حال ارسال...' : 'بله'}
              disabled={isSending}
              onClick={() => onConfirm(item)}
            />
          </div>
        </>
      )}
    </AppDialog>
  );
}
