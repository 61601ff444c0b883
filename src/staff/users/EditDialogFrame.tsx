import { type ReactNode, useState } from 'react';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import type { UserEdit } from './useEditedUser.ts';

interface EditDialogFrameProps<Draft extends object> {
  edit: UserEdit<Draft>;
  children: (current: NonNullable<UserEdit<Draft>['current']>) => ReactNode;
}

export function EditDialogFrame<Draft extends object>({ edit, children }: EditDialogFrameProps<Draft>) {
  const { current } = edit;
  // The closing dialog still shows its user.
  const [last, setLast] = useState(current);
  if (current && (current.draft !== last?.draft || current.user !== last.user)) setLast(current);
  const shown = current ?? last;
  return (
    <AppDialog open={current !== null} onClose={() => shown && edit.close(shown.id)} title="ویرایش کاربر">
      {shown && children(shown)}
    </AppDialog>
  );
}
