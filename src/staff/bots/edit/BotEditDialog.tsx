import { useState } from 'react';
import { patchAdminBot } from '#core/rest/staff/adminBots.ts';
import { patchAdminUserSuperVip } from '#core/rest/staff/adminUsers.ts';
import type { BotRecord } from '#rules/records/staffPeople.ts';
import { TextField } from '#ui/fields/TextField.tsx';
import { SaveButtons } from '../../lists/SaveButtons.tsx';
import { EditedPictures } from '../../pictures/EditedPictures.tsx';
import { useVipSubscription } from '../../subscription/useVipSubscription.ts';
import { VipSubscriptionBox } from '../../subscription/VipSubscriptionBox.tsx';
import { EditDialogFrame } from '../../users/EditDialogFrame.tsx';
import type { BotsTabState } from '../useBotsTab.ts';
import { BotEditFields } from './BotEditFields.tsx';
import { type BotEditDraft, botEditPatch, findInvalidField, withBotAnswer } from './botEditDraft.ts';

interface BotEditDialogProps {
  tab: BotsTabState;
  token: string;
}

export function BotEditDialog({ tab, token }: BotEditDialogProps) {
  return (
    <EditDialogFrame edit={tab.edit} title="ویرایش ربات" avatarType={7}>
      {({ user, ...current }) => (
        <BotEditForm key={current.id} tab={tab} token={token} bot={user} {...current} />
      )}
    </EditDialogFrame>
  );
}

interface BotEditFormProps extends BotEditDialogProps {
  bot: BotRecord;
  draft: BotEditDraft;
  present: BotEditDraft;
}

function BotEditForm({ tab, token, bot, draft, present }: BotEditFormProps) {
  const { changeRow, edit, fail } = tab;
  const [isSaving, setSaving] = useState(false);
  const [isUploading, setUploading] = useState(false);
  const subscription = useVipSubscription(bot.id, token);
  const isBusy = isSaving || isUploading || subscription.isAdding;

  const save = async () => {
    const refusal = findInvalidField(draft);
    if (refusal) return fail(null, refusal);
    setSaving(true);
    tab.setError(null);
    try {
      let answer: Parameters<typeof withBotAnswer>[1] = await patchAdminBot(
        bot.id,
        botEditPatch(draft, present),
        token,
      );
      if (bot.superVip !== draft.superVip) {
        answer = await patchAdminUserSuperVip(bot.id, draft.superVip, token);
      }
      changeRow(bot.id, (row) => withBotAnswer(row, answer));
      edit.close(bot.id);
    } catch (error) {
      fail(error, 'ویرایش ربات ناموفق بود');
    }
    setSaving(false);
  };

  const savePictures = async (pictures: string | null) => {
    const { avatarUrl } = await patchAdminBot(bot.id, { avatarUrl: pictures }, token);
    changeRow(bot.id, (row) => ({ ...row, avatarUrl }));
  };

  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center gap-4">
        <EditedPictures
          owner="bot"
          avatarUrl={bot.avatarUrl}
          token={token}
          isUploading={isUploading}
          onUploadingChange={setUploading}
          save={savePictures}
          onError={(message) => fail(null, message)}
        />
        <TextField
          size="sm"
          className="min-w-0 flex-1"
          aria-label="نام نمایشی"
          placeholder="نام نمایشی"
          value={draft.fullName}
          onChange={(event) => edit.change({ fullName: event.target.value })}
        />
      </div>
      <BotEditFields draft={draft} provinces={tab.provinces} onChange={edit.change} />
      <VipSubscriptionBox subscription={subscription} disabled={isBusy} />
      <SaveButtons
        isSaving={isSaving}
        saveText="ثبت تغییرات"
        disabled={isBusy}
        onSave={save}
        onCancel={() => edit.close(bot.id)}
      />
    </div>
  );
}
