/*
 * Asks for confirmation before the user signs out or, when impersonating, goes back to the
 * previous account. It holds no state: the caller opens it, performs the leaving in onConfirm and
 * reports progress through isLeaving. While that is true the dialog cannot be dismissed and both
 * buttons are disabled, so leaving cannot be confirmed twice or abandoned halfway.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface SignOutDialogProps {
  open: boolean;
  isImpersonating: boolean;
  isLeaving: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

export function SignOutDialog({ open, isImpersonating, isLeaving, onClose, onConfirm }: SignOutDialogProps) {
  // Picks title, question and progress text together, so the wording cannot mix the two cases.
  const [title, question, progress] = isImpersonating
    ? ['بازگشت به پنل', 'به حساب قبلی خودتان برگردید؟', 'در حال بازگشت...']
    : ['خروج از حساب', 'آیا مطمئن هستید؟', 'در حال خروج...'];
  return (
    <AppDialog
      open={open}
      onClose={onClose}
      dismissible={!isLeaving}
      layer="upperDialog"
      avatarType={3}
      title={title}
    >
      <p className="py-5 text-center text-lg font-extrabold">{question}</p>
      <div className="flex justify-center gap-3">
        <Button3D text="خیر" width="40%" height="42px" disabled={isLeaving} onClick={onClose} />
        <Button3D
          text={isLeaving ? progress : 'بله'}
          color="red"
          width="40%"
          height="42px"
          textClassName={isLeaving ? 'text-base whitespace-nowrap' : undefined}
          disabled={isLeaving}
          onClick={onConfirm}
        />
      </div>
    </AppDialog>
  );
}
