/*
 * Loads one restriction of one user and then offers either its end with a button to lift it, or a
 * form with a button to set one. The outer component only frames the dialog; its content is keyed
 * by user and scope, so a draft or an error does not pass from one to another. Both actions go
 * through `run`, which hands the new end to the parent and then asks it to close. After a failure
 * the dialog stays open with the message.
 */
import { useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { translateServerMessage } from '#core/messages/translateServerMessage.ts';
import {
  deleteAdminUserRestriction,
  getAdminUserRestriction,
  postAdminUserRestriction,
} from '#core/rest/staff/adminRestrictions.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { RestrictionScope } from '#rules/records/staffPeople.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { DialogNote } from '#ui/dialogs/DialogNote.tsx';
import { formatTehranDate, formatTehranTime } from '#ui/text/dates.ts';
import { ErrorNotice } from '../lists/ListNotice.tsx';
import { useStaffData } from '../lists/useStaffData.ts';
import { type RestrictionDraft, RestrictionForm } from './RestrictionForm.tsx';
import { RunningRestriction } from './RunningRestriction.tsx';
import { restrictionTexts } from './restrictionTexts.ts';

interface RestrictionTarget {
  userId: UserId;
  userName: string;
  scope?: RestrictionScope;
  onClose: () => void;
  /** Receives the new end; null after the restriction was lifted. */
  onSuccess: (result: { timeoutUntil: string | null }) => void;
}

/** Shows a user's timeout or chat ban, and lifts it or sets one. */
export function UserRestrictionDialog({ open, ...target }: RestrictionTarget & { open: boolean }) {
  // The default is passed on to the content explicitly, so the texts and the requests there always
  // have a scope.
  const { scope = 'timeout', userId } = target;
  return (
    <AppDialog
      open={open}
      onClose={target.onClose}
      title={`${restrictionTexts[scope].word} کاربر`}
      avatarType={3}
    >
      <RestrictionContent key={`${userId} ${scope}`} {...target} scope={scope} />
    </AppDialog>
  );
}

/** Mounted at each opening, with the current time. */
function RestrictionContent({
  userId,
  userName,
  scope,
  onClose,
  onSuccess,
}: RestrictionTarget & { scope: RestrictionScope }) {
  const texts = restrictionTexts[scope];
  // The function form runs once when the content mounts, so later renders do not overwrite what
  // was typed. The draft starts with the present time in Tehran and the standard reason.
  const [draft, setDraft] = useState<RestrictionDraft>(() => ({
    date: formatTehranDate(),
    time: formatTehranTime(),
    reason: texts.reason,
  }));
  // The key names all that `load` depends on; without the scope, a timeout and a chat ban of the
  // same user would share one entry.
  const status = useStaffData({
    queryKey: ['admin-restriction', userId, scope],
    load: (token) => getAdminUserRestriction(token, userId, scope),
    fallbackError: `دریافت وضعیت ${texts.word} ناموفق بود`,
  });
  const { isLoading } = status;
  const [isBusy, setBusy] = useState(false);
  const [actionError, setActionError] = useState<string | null>(null);

  // `change` does the request and resolves to the new end, or to null when the restriction was
  // lifted. `fallback` is the text for a failure.
  const run = async (change: () => Promise<string | null>, fallback: string) => {
    setBusy(true);
    // Clears the message of an earlier try, which would otherwise stay beside the running one.
    setActionError(null);
    try {
      // If the request fails, neither callback runs. The dialog's own close is not blocked
      // meanwhile, so an answer can arrive when the parent already shows another user.
      onSuccess({ timeoutUntil: await change() });
      onClose();
    } catch (failure) {
      setActionError(messageOf(failure, fallback));
    }
    // Also reached after a failure, so the buttons can be used again.
    setBusy(false);
  };

  const applyRestriction = () => {
    const [untilDate, untilTime, reason] = [draft.date, draft.time, draft.reason].map((text) => text.trim());
    // Only emptiness is checked here: a date of 1406/03/01 with a blank time stops without a
    // request, while the form of the texts is not looked at.
    if (!untilDate || !untilTime) return setActionError(`تاریخ و ساعت پایان ${texts.word} را وارد کنید`);
    // A blank reason is passed as undefined, not as an empty text.
    const request = { untilDate, untilTime, reason: reason || undefined };
    return run(
      async () => (await postAdminUserRestriction(readSessionToken(), userId, request, scope)).timeoutUntil,
      `تنظیم ${texts.word} ناموفق بود`,
    );
  };

  const liftRestriction = () =>
    run(async () => {
      // The token is read when the action runs, not when the dialog is rendered.
      await deleteAdminUserRestriction(readSessionToken(), userId, scope);
      return null;
    }, `حذف ${texts.word} ناموفق بود`);

  // This one value picks the sentence, the panel and the button, so the three agree. It is null
  // while loading, when nothing is active, and also for an active restriction without an end.
  const end = status.data?.active ? status.data.timeoutUntil : null;
  // An error of the last action hides one from loading.
  const error = actionError ?? status.error;
  // Both buttons are disabled while loading, because until then it is not known whether to set or
  // to lift.
  return (
    <div className="flex flex-col gap-3">
      <p className="text-center text-sm leading-6">
        کاربر <bdi className="font-extrabold">{userName}</bdi>{' '}
        {end ? `در حال حاضر ${texts.word} دارد.` : texts.effect}
      </p>
      {isLoading ? (
        <DialogNote text="در حال بارگذاری..." />
      ) : end ? (
        <RunningRestriction end={end} reason={status.data?.timeoutReason} texts={texts} />
      ) : (
        <RestrictionForm draft={draft} onChange={(change) => setDraft((held) => ({ ...held, ...change }))} />
      )}
      {error && <ErrorNotice text={translateServerMessage(error)} />}
      <div className="flex gap-2">
        <Button3D
          text="انصراف"
          color="blueGray"
          height="40px"
          className="flex-1"
          disabled={isBusy || isLoading}
          onClick={onClose}
        />
        {end ? (
          <Button3D
            text={isBusy ? 'در حال حذف...' : `حذف ${texts.word}`}
            color="red"
            height="40px"
            className="flex-1"
            disabled={isBusy || isLoading}
            onClick={liftRestriction}
          />
        ) : (
          <Button3D
            text={isBusy ? 'در حال ثبت...' : `اعمال ${texts.word}`}
            height="40px"
            className="flex-1"
            disabled={isBusy || isLoading}
            onClick={applyRestriction}
          />
        )}
      </div>
    </div>
  );
}
