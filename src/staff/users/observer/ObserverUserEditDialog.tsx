/*
 * Lets an observer edit a user's name, phone and bio and delete his pictures. The open user and
 * the typed changes live in the tab's state, so this dialog only shows them and sends requests.
 * Every successful patch is answered with a record that is laid into the list, and the open form
 * follows the list from there. Saving closes the dialog, while deleting pictures leaves it open.
 */
import { useState } from 'react';
import { getAllAvatars } from '#core/hostMedia.ts';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { patchAdminUser } from '#core/rest/staff/adminUsers.ts';
import { postUploadsAvatarDelete } from '#core/rest/uploads.ts';
import { readSessionToken } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { TextField } from '#ui/fields/TextField.tsx';
import { SaveButtons } from '../../lists/SaveButtons.tsx';
import { EditDialogFrame } from '../EditDialogFrame.tsx';
import { BioField } from '../edit/AccountFields.tsx';
import { UserHead } from '../UserHead.tsx';
import type { ObserverUserDraft, ObserverUsersTabState } from './useObserverUsersTab.ts';

interface ObserverUserEditDialogProps {
  tab: ObserverUsersTabState;
  onPictureClick: (avatarUrl: string | null) => void;
}

/**
 * The key gives each user a fresh form, so a deletion under way for one user does not show as
 * running on the next one's.
 */
export function ObserverUserEditDialog(props: ObserverUserEditDialogProps) {
  return (
    <EditDialogFrame edit={props.tab.edit}>
      {(current) => <ObserverUserForm key={current.id} {...props} {...current} />}
    </EditDialogFrame>
  );
}

interface ObserverUserFormProps extends ObserverUserEditDialogProps {
  user: AdminUserRecord;
  draft: ObserverUserDraft;
}

function ObserverUserForm({ tab, onPictureClick, user, draft }: ObserverUserFormProps) {
  // `layAnswer` puts a server answer into the list row of the same user, and the form's untouched
  // fields then follow that row.
  const { edit, layAnswer } = tab;
  // The saving flag is held with the edit state in the tab, so it outlasts this form being hidden;
  // the deleting flag below does not.
  const { isSaving, setSaving } = edit;
  const [isDeleting, setDeleting] = useState(false);

  const saveObserverUserEdit = async () => {
    setSaving(true);
    // Mapping keeps the order, so the three results match the three names. Blank text is sent as
    // null, which clears the field.
    const [fullName, phone, bio] = [draft.fullName, draft.phone, draft.bio].map(
      (text) => text.trim() || null,
    );
    try {
      // The answer is laid in before closing, so the list already shows the new values when the
      // dialog goes.
      layAnswer(await patchAdminUser(user.id, { fullName, phone, bio }, readSessionToken()));
      showToast('تغییرات کاربر ذخیره شد', 'success');
      // Closes by id: if another user's dialog was opened while the request ran, that one stays.
      edit.close(user.id);
    } catch (error) {
      showFailure(error, 'ذخیره تغییرات ناموفق بود');
    }
    // Reached after success and failure alike, since the catch block swallows the error. After a
    // failure the dialog is still open with its changes, ready for another try.
    setSaving(false);
  };

  const deleteUserPhotos = async () => {
    const pictures = getAllAvatars(user.avatarUrl);
    // Ends before the question is asked, as there would be nothing to confirm.
    if (pictures.length === 0) return showToast('این کاربر عکسی ندارد');
    if (!confirm('آیا از حذف عکس این کاربر مطمئن هستید؟')) return;
    setDeleting(true);
    const token = readSessionToken();
    try {
      // The record is cleared first. If that fails, the catch block runs and no file has been
      // deleted, so the user never points at pictures that are gone. `allSettled` below does not
      // reject, so a file that cannot be deleted does not turn the result into a failure.
      layAnswer(await patchAdminUser(user.id, { avatarUrl: null }, token));
      // Pictures that stay on the host are no longer shown anywhere.
      await Promise.allSettled(pictures.map((url) => postUploadsAvatarDelete(token, url)));
      showToast('عکس کاربر حذف شد', 'success');
    } catch (error) {
      showFailure(error, 'حذف عکس ناموفق بود');
    }
    setDeleting(false);
  };

  // The delete button is offered only when the user has a picture, and it is disabled during a
  // deletion or a save so that the two patches are not started together from it.
  return (
    <div className="flex flex-col gap-3">
      <UserHead
        user={user}
        action={
          user.avatarUrl && (
            <button
              type="button"
              disabled={isDeleting || isSaving}
              className="hit-area relative mt-1 text-sm font-bold text-[#be123c] underline underline-offset-4 disabled:opacity-50"
              onClick={deleteUserPhotos}
            >
              {isDeleting ? 'در حال حذف عکس...' : 'حذف عکس'}
            </button>
          )
        }
      >
        <UserAvatar
          size="md"
          avatarUrl={user.avatarUrl}
          alt={user.userId}
          onClick={() => onPictureClick(user.avatarUrl)}
        />
      </UserHead>
      <TextField
        size="sm"
        label="نام کامل"
        placeholder="نام کامل"
        value={draft.fullName}
        onChange={(event) => edit.change({ fullName: event.target.value })}
      />
      <TextField
        size="sm"
        type="tel"
        dir="ltr"
        label="شماره"
        placeholder="09xxxxxxxxx"
        value={draft.phone}
        onChange={(event) => edit.change({ phone: event.target.value })}
      />
      <BioField draft={draft} onChange={edit.change} />
      <SaveButtons
        isSaving={isSaving}
        saveText="ثبت تغییرات"
        cancelColor="blueGray"
        onSave={saveObserverUserEdit}
        onCancel={() => edit.close(user.id)}
      />
    </div>
  );
}
