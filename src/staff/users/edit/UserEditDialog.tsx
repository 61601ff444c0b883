import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { patchAdminUser, patchAdminUserSuperVip } from '#core/rest/staff/adminUsers.ts';
import type { LocationRecord } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { AdminUserRecord } from '#rules/records/staffPeople.ts';
import { SaveButtons } from '../../lists/SaveButtons.tsx';
import { EditedPictures } from '../../pictures/EditedPictures.tsx';
import { useVipSubscription } from '../../subscription/useVipSubscription.ts';
import { VipSubscriptionBox } from '../../subscription/VipSubscriptionBox.tsx';
import { EditDialogFrame } from '../EditDialogFrame.tsx';
import { UserHead } from '../UserHead.tsx';
import type { UserEdit } from '../useEditedUser.ts';
import { withAnswer } from '../userTraits.ts';
import { UserEditFields } from './UserEditFields.tsx';
import { findInvalidNumber, type UserEditDraft, userEditPatch } from './userEditDraft.ts';

interface UserEditDialogProps {
  edit: UserEdit<UserEditDraft>;
  token: string;
  provinces: readonly LocationRecord[];
  changeRow: (userId: UserId, change: (row: AdminUserRecord) => AdminUserRecord) => void;
}

export function UserEditDialog(props: UserEditDialogProps) {
  return (
    <EditDialogFrame edit={props.edit}>
      {(current) => <UserEditForm key={current.id} {...props} {...current} />}
    </EditDialogFrame>
  );
}

interface UserEditFormProps extends UserEditDialogProps {
  user: AdminUserRecord;
  draft: UserEditDraft;
  present: UserEditDraft;
}

function UserEditForm({ edit, token, provinces, changeRow, user, draft, present }: UserEditFormProps) {
  const [isSaving, setSaving] = useState(false);
  const [isUploading, setUploading] = useState(false);
  const subscription = useVipSubscription(user.id, token);
  const isBusy = isSaving || isUploading || subscription.isAdding;

  const save = async () => {
    const refusal = findInvalidNumber(draft);
    if (refusal) return showToast(refusal);
    setSaving(true);
    try {
      let answer: Partial<AdminUserRecord> = await patchAdminUser(
        user.id,
        userEditPatch(draft, present, user.role),
        token,
      );
      if (user.superVip !== draft.superVip) {
        answer = await patchAdminUserSuperVip(user.id, draft.superVip, token);
      }
      changeRow(user.id, (row) => withAnswer(row, answer));
      showToast('تغییرات کاربر ذخیره شد', 'success');
      edit.close(user.id);
    } catch (error) {
      showFailure(error, 'ذخیره تغییرات ناموفق بود');
    }
    setSaving(false);
  };

  const savePictures = async (pictures: string | null) => {
    const { avatarUrl } = await patchAdminUser(user.id, { avatarUrl: pictures }, token);
    changeRow(user.id, (row) => ({ ...row, avatarUrl }));
  };

  return (
    <div className="flex flex-col gap-3">
      <UserHead user={user}>
        <EditedPictures
          owner="user"
          avatarUrl={user.avatarUrl}
          token={token}
          isUploading={isUploading}
          onUploadingChange={setUploading}
          save={savePictures}
          onError={showToast}
        />
      </UserHead>
      <UserEditFields user={user} draft={draft} provinces={provinces} onChange={edit.change} />
      <VipSubscriptionBox subscription={subscription} disabled={isBusy} />
      <SaveButtons
        isSaving={isSaving}
        saveText="ثبت تغییرات"
        disabled={isBusy}
        onSave={save}
        onCancel={() => edit.close(user.id)}
      />
    </div>
  );
}
