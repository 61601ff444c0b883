/*
 * Wraps an edit form in a dialog that is open while `edit.current` is set. It remembers the latest
 * non-null value, so the form stays filled while the dialog closes, and it locks the fields and
 * dismissal during a save.
 */
import { type ReactNode, useState } from 'react';
import type { UserId } from '#rules/records/ids.ts';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import type { UserEdit } from './useEditedUser.ts';

interface EditDialogFrameProps<Draft extends object, User extends { id: UserId }> {
  edit: UserEdit<Draft, User>;
  title?: string;
  avatarType?: number;
  children: (current: NonNullable<UserEdit<Draft, User>['current']>) => ReactNode;
}

export function EditDialogFrame<Draft extends object, User extends { id: UserId }>({
  edit,
  title = 'ویرایش کاربر',
  avatarType,
  children,
}: EditDialogFrameProps<Draft, User>) {
  const { current } = edit;
  // The closing dialog still shows its user.
  const [last, setLast] = useState(current);
  // Setting state during render is allowed only because this check ends the loop: after the
  // update, draft and user are identical and the condition is false.
  if (current && (current.draft !== last?.draft || current.user !== last.user)) setLast(current);
  const shown = current ?? last;
  return (
    <AppDialog
      open={current !== null}
      onClose={() => shown && edit.close(shown.id)}
      dismissible={!edit.isSaving}
      title={title}
      avatarType={avatarType}
    >
      <fieldset disabled={edit.isSaving} className="contents">
        {shown && children(shown)}
      </fieldset>
    </AppDialog>
  );
}
