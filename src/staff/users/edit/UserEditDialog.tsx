/*
 * Joins the shared account form to the editing state of a player. The frame supplies the current
 * user and draft, the fields write to the draft through `edit.change`, and saving sends a patch
 * built from it. The answer is then merged into the list row, a toast appears and the dialog
 * closes.
 */
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { patchAdminUser } from '#core/rest/staff/adminUsers.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { EditDialogFrame } from '../EditDialogFrame.tsx';
import { UserHead } from '../UserHead.tsx';
import type { UserEdit } from '../useEditedUser.ts';
import { withAnswer } from '../userTraits.ts';
import { AccountEditForm } from './AccountEditForm.tsx';
import { UserEditFields } from './UserEditFields.tsx';
import { findInvalidNumber, type UserEditDraft, userEditPatch } from './userEditDraft.ts';

interface UserEditDialogProps {
  edit: UserEdit<UserEditDraft>;
  provinces: readonly LocationRecord[];
  /**
   * Takes a function of the row, so a change builds on the row it is given and not on the user
   * captured when the dialog rendered.
   */
  changeRow: (userId: UserId, change: (row: AdminUserRecord) => AdminUserRecord) => void;
}

export function UserEditDialog({ edit, provinces, changeRow }: UserEditDialogProps) {
  // Keyed by id, so another user gets a fresh form. `findInvalidNumber` runs before the save, and
  // a message from it stops the request.
  return (
    <EditDialogFrame edit={edit}>
      {({ id, user, draft, present }) => (
        <AccountEditForm
          key={id}
          owner="user"
          account={user}
          superVip={draft.superVip}
          isSaving={edit.isSaving}
          setSaving={edit.setSaving}
          findRefusal={() => findInvalidNumber(draft)}
          save={(token) => patchAdminUser(id, userEditPatch(draft, present, user.role), token)}
          onSaved={(answer) => {
            changeRow(id, (row) => withAnswer(row, answer));
            showToast('تغییرات کاربر ذخیره شد', 'success');
            edit.close(id);
          }}
          savePictures={async (pictures, token) => {
            // Pictures are saved by a patch of their own, apart from the draft. Only `avatarUrl`
            // changes in the row, and the dialog stays open with the other edits unsaved.
            const { avatarUrl } = await patchAdminUser(id, { avatarUrl: pictures }, token);
            changeRow(id, (row) => ({ ...row, avatarUrl }));
          }}
          onError={showFailure}
          saveFailure="ذخیره تغییرات ناموفق بود"
          onCancel={() => edit.close(id)}
          head={(pictures) => <UserHead user={user}>{pictures}</UserHead>}
        >
          <UserEditFields user={user} draft={draft} provinces={provinces} onChange={edit.change} />
        </AccountEditForm>
      )}
    </EditDialogFrame>
  );
}
