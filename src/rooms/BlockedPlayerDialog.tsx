/*
 * Warns that a reported player is in the room and asks whether to enter anyway. Closing the dialog
 * in any way counts as a refusal, so entering needs an explicit press on the red button. The
 * parent holds the open state and must close it in both callbacks.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface BlockedPlayerDialogProps {
  open: boolean;
  closeOnBackdropClick?: boolean;
  onRefuse: () => void;
  onEnter: () => void;
}

/** Confirmation before the user enters a room with a player whom he has reported. */
export function BlockedPlayerDialog({
  open,
  closeOnBackdropClick,
  onRefuse,
  onEnter,
}: BlockedPlayerDialogProps) {
  return (
    <AppDialog
      open={open}
      onClose={onRefuse}
      closeOnBackdropClick={closeOnBackdropClick}
      avatarType={3}
      title="ورود به اتاق"
    >
      <p className="py-3 text-center text-lg leading-8 font-bold">
        در این اتاق یه شخصی وجود داره که شما اونو بلاک کردید آیا می‌خواهید وارد شوید؟
      </p>
      <div className="grid grid-cols-2 gap-3">
        <Button3D text="بله" color="red" width="100%" onClick={onEnter} />
        <Button3D text="خیر" width="100%" onClick={onRefuse} />
      </div>
    </AppDialog>
  );
}
