/*
 * Offers sharing, editing and deleting in a bottom sheet, each when its callback is given. The
 * parent owns the open state and carries out the actions. During a deletion the sheet can't be
 * dismissed and its buttons are disabled, so no second action starts meanwhile.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { BottomSheet } from '#ui/dialogs/BottomSheet.tsx';

interface MessageActionsSheetProps {
  isOpen: boolean;
  onClose: () => void;
  /**
   * Also changes the text of the delete button.
   */
  isDeleting: boolean;
  /** Actions without a callback are not offered. */
  onShare?: () => void;
  onEdit?: () => void;
  onDelete?: () => void;
}

/** What can be done with the message that was pressed long. */
export function MessageActionsSheet({ isOpen, onClose, isDeleting, ...actions }: MessageActionsSheetProps) {
  const { onDelete, onEdit, onShare } = actions;
  // Spread into each button first, which leaves text, colour and handler to the single button.
  const look = { width: '100%', height: '42px', disabled: isDeleting };
  return (
    <BottomSheet isOpen={isOpen} onClose={onClose} dismissible={!isDeleting} title="پیام" layer="topDialog">
      <div className="flex flex-col gap-3 pb-2">
        {onShare && <Button3D {...look} text="اشتراک‌گذاری" color="green" onClick={onShare} />}
        {onEdit && <Button3D {...look} text="ویرایش" color="blue" onClick={onEdit} />}
        {onDelete && (
          <Button3D {...look} text={isDeleting ? 'در حال حذف...' : 'حذف'} color="black" onClick={onDelete} />
        )}
      </div>
    </BottomSheet>
  );
}
