/*
 * Connects the shared account form to the bot endpoints and to the tab's rows. The draft is
 * checked by findInvalidField, reduced to a patch by botEditPatch and sent; the answer is then
 * merged into the row and the dialog closed. Pictures are saved by a separate request that carries
 * only avatarUrl.
 */
import { patchAdminBot } from '#core/rest/staff/adminBots.ts';
import { TextField } from '#ui/fields/TextField.tsx';
import { EditDialogFrame } from '../../users/EditDialogFrame.tsx';
import { AccountEditForm } from '../../users/edit/AccountEditForm.tsx';
import type { BotsTabState } from '../useBotsTab.ts';
import { BotEditFields } from './BotEditFields.tsx';
import { botEditPatch, findInvalidField, withBotAnswer } from './botEditDraft.ts';

export function BotEditDialog({ tab }: { tab: BotsTabState }) {
  const { changeRow, edit, fail, provinces, setError } = tab;
  return (
    <EditDialogFrame edit={edit} title="ویرایش ربات" avatarType={7}>
      {({ id, user: bot, draft, present }) => (
        <AccountEditForm
          key={id}
          owner="bot"
          account={bot}
          superVip={draft.superVip}
          isSaving={edit.isSaving}
          setSaving={edit.setSaving}
          findRefusal={() => findInvalidField(draft)}
          save={(token) => {
            // A message from an earlier attempt is cleared before the new request starts.
            setError(null);
            // The draft is compared with present, so unchanged fields are not sent and cannot
            // overwrite newer values on the server.
            return patchAdminBot(id, botEditPatch(draft, present), token);
          }}
          onSaved={(answer) => {
            // The answer is merged, not swapped in, because the row holds room and friend request
            // data that must survive the save.
            changeRow(id, (row) => withBotAnswer(row, answer));
            edit.close(id);
          }}
          savePictures={async (pictures, token) => {
            const { avatarUrl } = await patchAdminBot(id, { avatarUrl: pictures }, token);
            // Uses the avatarUrl from the answer, not the submitted pictures, and leaves the rest
            // of the row and the dialog alone.
            changeRow(id, (row) => ({ ...row, avatarUrl }));
          }}
          onError={fail}
          saveFailure="ویرایش ربات ناموفق بود"
          onCancel={() => edit.close(id)}
          head={(pictures) => (
            <div className="flex items-center gap-4">
              {pictures}
              <TextField
                size="sm"
                className="min-w-0 flex-1"
                aria-label="نام نمایشی"
                placeholder="نام نمایشی"
                value={draft.fullName}
                onChange={(event) => edit.change({ fullName: event.target.value })}
              />
            </div>
          )}
        >
          <BotEditFields draft={draft} provinces={provinces} onChange={edit.change} />
        </AccountEditForm>
      )}
    </EditDialogFrame>
  );
}
