/*
 * Asks for confirmation and then withdraws the viewer's report against the player in `targetId`.
 * The parent owns the open state through that id. Both buttons and dismissal are locked while the
 * request runs, so the dialog cannot vanish before the outcome is known.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { showFailure } from '#core/messages/showFailure.ts';
import { showToast } from '#core/messages/toastStore.ts';
import { deleteReport } from '#core/rest/reports.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { UserId } from '#rules/records/ids.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';

interface WithdrawReportDialogProps {
  /** UUID of the reported user; null while the dialog is closed. */
  targetId: UserId | null;
  onClose: () => void;
}

export function WithdrawReportDialog({ targetId, onClose }: WithdrawReportDialogProps) {
  const cache = useQueryClient();
  const withdrawal = useMutation({
    // The id travels as the mutation's variable, so it is fixed at the click and the null case is
    // ruled out before `mutate`.
    mutationFn: (reportedUserId: UserId) => deleteReport(readSessionToken(), reportedUserId),
    onSuccess: () => {
      showToast('گزارش لغو شد.', 'success');
      // Both lists depend on reports: the user's own reports, and every cached room list, matched
      // by the prefix `['rooms']`. Neither refresh delays closing.
      void cache.invalidateQueries({ queryKey: ['reports', 'mine'] });
      void cache.invalidateQueries({ queryKey: ['rooms'] });
      onClose();
    },
    // The dialog stays open after a failure, and its buttons work again for another try.
    onError: (error) => showFailure(error, 'لغو گزارش ناموفق بود.'),
  });

  return (
    <AppDialog
      open={targetId !== null}
      onClose={onClose}
      title="لغو ریپورت"
      avatarType={3}
      layer="upperDialog"
      dismissible={!withdrawal.isPending}
    >
      <p className="py-3 text-center text-lg font-bold">آیا مطمئن هستید؟</p>
      <div className="mt-2 grid grid-cols-2 gap-3">
        <Button3D text="خیر" width="100%" disabled={withdrawal.isPending} onClick={onClose} />
        <Button3D
          color="red"
          width="100%"
          text={withdrawal.isPending ? 'در حال لغو...' : 'بله'}
          disabled={withdrawal.isPending}
          onClick={() => targetId && withdrawal.mutate(targetId)}
        />
      </div>
    </AppDialog>
  );
}
