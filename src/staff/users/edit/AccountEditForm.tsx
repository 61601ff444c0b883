import { type ReactNode, useState } from 'react';
import { patchAdminUserSuperVip } from '#core/rest/staff/adminUsers.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { AdminUserRecord, BotRecord } from '#rules/records/staffPeople.ts';
import { SaveButtons } from '../../lists/SaveButtons.tsx';
import { EditedPictures } from '../../pictures/EditedPictures.tsx';
import { useVipSubscription } from '../../subscription/useVipSubscription.ts';
import { VipSubscriptionBox } from '../../subscription/VipSubscriptionBox.tsx';

type Account = AdminUserRecord | BotRecord;

interface AccountEditFormProps {
  owner: 'user' | 'bot';
  account: Account;
  /** As chosen in the form. It is saved by a request of its own. */
  superVip: boolean;
  isSaving: boolean;
  setSaving: (isSaving: boolean) => void;
  /** What is wrong with the first invalid field; null when all are valid. */
  findRefusal: () => string | null;
  /** Sends the changed fields. */
  save: (token: string) => Promise<Account>;
  onSaved: (answer: Account) => void;
  savePictures: (avatarUrl: string | null, token: string) => Promise<void>;
  /** Receives what failed, or null and what is wrong. */
  onError: (failure: unknown, fallback: string) => void;
  saveFailure: string;
  onCancel: () => void;
  /** The top of the form, with the account's pictures in it. */
  head: (pictures: ReactNode) => ReactNode;
  /** The fields. */
  children: ReactNode;
}

/** What the forms of players and bots have alike: pictures, subscription and saving. */
export function AccountEditForm(props: AccountEditFormProps) {
  const { account, isSaving, onError, setSaving, superVip } = props;
  const [isUploading, setUploading] = useState(false);
  const subscription = useVipSubscription(account.id);
  const isBusy = isSaving || isUploading || subscription.isAdding;

  const saveAccount = async () => {
    const refusal = props.findRefusal();
    if (refusal) return onError(null, refusal);
    setSaving(true);
    const token = readSessionToken();
    try {
      const answer = await props.save(token);
      props.onSaved(
        account.superVip === superVip ? answer : await patchAdminUserSuperVip(account.id, superVip, token),
      );
    } catch (error) {
      onError(error, props.saveFailure);
    }
    setSaving(false);
  };

  return (
    <div className="flex flex-col gap-3">
      {props.head(
        <EditedPictures
          owner={props.owner}
          avatarUrl={account.avatarUrl}
          isUploading={isUploading}
          onUploadingChange={setUploading}
          save={props.savePictures}
          onError={(message) => onError(null, message)}
        />,
      )}
      {props.children}
      <VipSubscriptionBox subscription={subscription} disabled={isBusy} />
      <SaveButtons
        isSaving={isSaving}
        saveText="ثبت تغییرات"
        disabled={isBusy}
        onSave={saveAccount}
        onCancel={props.onCancel}
      />
    </div>
  );
}
