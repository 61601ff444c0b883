/*
 * Asks for confirmation before a friend is removed. One nullable `friend` prop serves as both the
 * open flag and the subject, so the two can't disagree; the removal itself is left to `onConfirm`.
 */
import { displayNameOf } from '#people/names.ts';
import { isSupportContact } from '#people/presence.ts';
import type { FriendRecord } from '#rules/records/social.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface RemoveFriendDialogProps {
  /** The dialog is open while there is one. */
  friend: FriendRecord | null;
  onClose: () => void;
  /**
   * Receives the friend shown in the dialog; closing is up to the parent, as this component does
   * not call `onClose` on confirming.
   */
  onConfirm: (friend: FriendRecord) => void;
}

export function RemoveFriendDialog({ friend, onClose, onConfirm }: RemoveFriendDialogProps) {
  // Switches the title and the warning: the text for support says it can be added again, the one
  // for a friend that the chat is erased for good.
  const isSupport = isSupportContact(friend);
  return (
    <AppDialog
      open={friend !== null}
      onClose={onClose}
      avatarType={3}
      title={isSupport ? 'حذف پشتیبانی' : 'حذف دوست'}
    >
      {friend && (
        <>
          <p className="py-3 text-center leading-8 font-bold text-balance wrap-anywhere">
            آیا مطمئنی می‌خوای «<bdi>{displayNameOf(friend)}</bdi>»{' '}
            {isSupport
              ? 'را از لیست چت حذف کنی؟ بعداً می‌تونی دوباره از بالای لیست اضافه‌اش کنی.'
              : 'را از لیست دوستان حذف کنی؟ تمام پیام‌ها و فایل‌های این گفتگو برای همیشه پاک می‌شوند.'}
          </p>
          <div className="mt-2 flex justify-center gap-3">
            <Button3D text="انصراف" width="42%" height="42px" onClick={onClose} />
            <Button3D
              text="تایید حذف"
              color="red"
              width="42%"
              height="42px"
              onClick={() => onConfirm(friend)}
            />
          </div>
        </>
      )}
    </AppDialog>
  );
}
