/*
 * Asks the user to confirm leaving or cancelling a match, with texts chosen by
 * `getLeaveDialogTexts`. The parent owns the open and leaving states and does the work in
 * `onConfirm`.
 */
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import type { LeaveDialogMode } from '../matchCommands.ts';
import { getLeaveDialogTexts } from './matchMenu.ts';

interface LeaveDialogProps {
  open: boolean;
  mode: LeaveDialogMode;
  /** Undefined while there is no match. */
  gameSlug: string | undefined;
  /**
   * While true, both buttons are disabled, so the request cannot be sent twice, and the red one
   * shows the progress text.
   */
  isLeaving: boolean;
  onClose: () => void;
  onConfirm: () => void;
}

export function LeaveDialog({ open, mode, gameSlug, isLeaving, onClose, onConfirm }: LeaveDialogProps) {
  // Computed on each render, so the wording follows a change of mode or game.
  const texts = getLeaveDialogTexts(mode, gameSlug);
  return (
    <AppDialog open={open} onClose={onClose} closeOnBackdropClick={false} title={texts.title}>
      <h3 className="text-center text-lg font-extrabold">{texts.title}؟</h3>
      <p className="mt-2 text-center leading-7">{texts.message}</p>
      <div className="mt-5 grid grid-cols-2 gap-3">
        <Button3D text="انصراف" width="100%" disabled={isLeaving} onClick={onClose} />
        <Button3D
          text={isLeaving ? texts.leaving : texts.confirm}
          color="red"
          width="100%"
          disabled={isLeaving}
          onClick={onConfirm}
        />
      </div>
    </AppDialog>
  );
}
