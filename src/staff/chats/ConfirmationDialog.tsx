/*
 * Asks a question in a dialog with a cancel and a confirm button. It holds no state of its own:
 * the caller decides when it is open and busy, and while busy both buttons and dismissing are
 * blocked.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface ConfirmationDialogProps {
  open: boolean;
  title: string;
  text: string;
  /** Text of the button that confirms. */
  action: string;
  color: 'red' | 'blue';
  /** While it is carried out the dialog cannot be closed. */
  isBusy: boolean;
  /**
   * Does not close the dialog. The caller sets open to false when the work is done, and can leave
   * it open after a failure.
   */
  onConfirm: () => void;
  onClose: () => void;
}

export function ConfirmationDialog(props: ConfirmationDialogProps) {
  const { open, title, text, action, color, isBusy, onConfirm, onClose } = props;
  return (
    <AppDialog open={open} onClose={onClose} title={title} avatarType={2} dismissible={!isBusy}>
      <p className="text-center leading-7 font-bold">{text}</p>
      <div className="mt-4 flex gap-2">
        <Button3D text="انصراف" height="40px" className="flex-1" disabled={isBusy} onClick={onClose} />
        <Button3D
          text={action}
          color={color}
          height="40px"
          className="flex-1"
          disabled={isBusy}
          onClick={onConfirm}
        />
      </div>
    </AppDialog>
  );
}
