/*
 * Asks for a reason and files a report against the player in `targetId`. That id also controls
 * visibility, so the parent opens the dialog by setting it and closes it in `onClose`. While the
 * request runs, the field, the button and dismissal are locked; success refreshes the affected
 * lists and closes, while failure keeps the dialog and its text for another try.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { postReports } from '#core/rest/reports.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { TextField } from '#ui/fields/TextField.tsx';

/**
 * Counted in UTF-16 units, as `slice` and `length` do, so many emoji take two.
 */
const longestReason = 500;

interface ReportDialogProps {
  /** UUID of the reported user; null while the dialog is closed. */
  targetId: UserId | null;
  onClose: () => void;
}

export function ReportDialog({ targetId, onClose }: ReportDialogProps) {
  const cache = useQueryClient();
  const [text, setText] = useState('');
  // The trimmed text is what gets sent and counted, while the limit cuts the raw text. Typing two
  // spaces, "abc" and a space fills 6 units but shows 3/500. Spaces alone leave the button
  // disabled.
  const reason = text.trim();
  // Used for both dismissal and success. The text must be cleared by hand, because the component
  // can stay mounted with a null target and would otherwise show the old reason for the next
  // player.
  const close = () => {
    setText('');
    onClose();
  };
  const report = useMutation({
    mutationFn: (reportedUserId: UserId) => postReports(readSessionToken(), { reportedUserId, reason }),
    onSuccess: () => {
      showToast('گزارش با موفقیت ثبت شد.', 'success');
      // Not awaited, so the dialog closes without waiting for the new data. A key matches by
      // prefix: `['rooms']` also covers `['rooms', gameId]`, whose rows say whether a reported
      // player is inside.
      void cache.invalidateQueries({ queryKey: ['reports', 'mine'] });
      void cache.invalidateQueries({ queryKey: ['rooms'] });
      close();
    },
    onError: (error) => showFailure(error, 'ثبت گزارش ناموفق بود.'),
  });

  return (
    <AppDialog
      open={targetId !== null}
      onClose={close}
      title="گزارش کاربر"
      avatarType={3}
      layer="upperDialog"
      dismissible={!report.isPending}
    >
      <p className="mb-3 text-center font-bold">دلیل گزارش دادن این کاربر را بنویسید.</p>
      <TextField
        multiline
        rows={4}
        aria-label="توضیحات گزارش"
        placeholder="توضیحات گزارش..."
        value={text}
        disabled={report.isPending}
        onChange={(event) => setText(event.target.value.slice(0, longestReason))}
      />
      <p dir="ltr" className="mt-1.5 text-left text-xs font-bold text-ink/70">
        {reason.length}/{longestReason}
      </p>
      <Button3D
        color="green"
        width="100%"
        className="mt-3"
        text={report.isPending ? 'در حال ثبت...' : 'ثبت گزارش'}
        disabled={!reason || report.isPending}
        onClick={() => targetId && report.mutate(targetId)}
      />
    </AppDialog>
  );
}
