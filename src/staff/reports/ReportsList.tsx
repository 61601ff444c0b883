/*
 * Shows one row for each reported user and offers in its menu the details, a timeout, a chat ban
 * and the deletion of all reports against that user. The reports belong to the parent: after a
 * deletion the list only tells it so and waits for new `reports`. Timeouts changed here are laid
 * over the loaded ones in a local map, so the badge follows at once. Both dialogs are driven by a
 * state that holds a group and an open flag.
 */
import { useMemo, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { deleteAdminReport } from '#core/rest/staff/adminReports.ts';
import { readSessionToken } from '#core/session/store.ts';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import type { UserId } from '#rules/records/ids.ts';
import type { ReportRecord, RestrictionScope } from '#rules/records/staffPeople.ts';
import { isTimeInFuture } from '#ui/text/dates.ts';
import { formatNumber } from '#ui/text/format.ts';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { RowList } from '../lists/RowList.tsx';
import { RowMenu } from '../lists/RowMenu.tsx';
import { ActiveTimeoutBadge } from '../restrictions/ActiveTimeoutBadge.tsx';
import { UserRestrictionDialog } from '../restrictions/UserRestrictionDialog.tsx';
import { groupReportsByUser, type ReportGroup } from './groupReports.ts';
import { ReportDetailsDialog } from './ReportDetailsDialog.tsx';

interface ReportsListProps {
  reports: readonly ReportRecord[];
  loading: boolean;
  error: string | null;
  /** All reports against this user were deleted. */
  onReportsDeleted: (reportedId: UserId) => void;
}

/** In pixels. */
const rowHeight = 64;

/** Reports grouped by the reported user. */
export function ReportsList({ reports, loading, error, onReportsDeleted }: ReportsListProps) {
  // Groups again only when `reports` is another array, so the parent has to pass a new one instead
  // of changing it in place.
  const groups = useMemo(() => groupReportsByUser(reports), [reports]);
  // Both keep their last group, which the closing dialog still shows.
  const [details, setDetails] = useState<{ group: ReportGroup; isOpen: boolean } | null>(null);
  // Serves timeout and chat ban alike. Each opening stores a new object, and `onClose` tells by
  // its identity whether the dialog still belongs to the same opening.
  const [restriction, setRestriction] = useState<{
    group: ReportGroup;
    scope: RestrictionScope;
    isOpen: boolean;
  } | null>(null);
  /** Timeouts set or lifted here, by user. */
  const [newTimeouts, setNewTimeouts] = useState<ReadonlyMap<UserId, string | null>>(new Map());
  // Changes the label of the delete item in this user's row while the request runs.
  const [deletingId, setDeletingId] = useState<UserId | null>(null);

  // These returns stand below the hooks, which React needs in the same order at each render.
  // Loading comes before an error, and an error before rows that are already there. Any of them
  // also takes the dialogs off the page.
  if (loading) return <ListNotice text="Loading reports..." />;
  if (error) return <ErrorNotice text={error} />;
  if (groups.length === 0) return <ListNotice text="No reports found." />;

  const deleteUserReports = async ({ reportedId, reports: own }: ReportGroup) => {
    // Refusing ends here, before any state has changed.
    if (!confirm(`آیا مطمئن هستید که همهٔ ${own.length} ریپورت این کاربر حذف شود؟`)) return;
    setDeletingId(reportedId);
    try {
      // Takes the id of the reported user, not that of a single report.
      await deleteAdminReport(readSessionToken(), reportedId);
      // Reached only when the request succeeded; after a failure the rows stay and an alert tells
      // why.
      onReportsDeleted(reportedId);
    } catch (failure) {
      alert(messageOf(failure, 'حذف گزارش‌ها انجام نشد'));
    }
    // Runs after success and failure alike, because the catch block does not throw again.
    setDeletingId(null);
  };

  // Asks `has` instead of using `??`, because null in the map means that the timeout was lifted
  // here. With a loaded end of tomorrow and null in the map the result is null and the badge goes;
  // `??` would bring back tomorrow.
  const timeoutOf = ({ reportedId, reportedTimeoutUntil }: ReportGroup) =>
    newTimeouts.has(reportedId) ? newTimeouts.get(reportedId) : reportedTimeoutUntil;

  const menuOf = (group: ReportGroup) => [
    { label: 'دیدن جزئیات', onClick: () => setDetails({ group, isOpen: true }) },
    { label: 'تایم‌اوت', onClick: () => setRestriction({ group, scope: 'timeout', isOpen: true }) },
    { label: 'بن چت', onClick: () => setRestriction({ group, scope: 'chat-ban', isOpen: true }) },
    {
      label: deletingId === group.reportedId ? 'در حال حذف…' : 'حذف همهٔ ریپورت‌ها',
      onClick: () => deleteUserReports(group),
      variant: 'danger' as const,
    },
  ];

  return (
    <>
      <RowList rows={groups} rowHeight={rowHeight} keyOf={(group) => group.reportedId}>
        {(group) => (
          <article className="flex h-full items-center gap-2.5 ps-2">
            <span className="relative">
              <UserAvatar
                size="sm"
                avatarUrl={group.reportedAvatarUrl}
                alt={group.reportedUserName ?? group.reportedUserId}
              />
              {isTimeInFuture(timeoutOf(group)) && <ActiveTimeoutBadge />}
            </span>
            <span className="min-w-0 flex-1">
              <span className="block truncate text-[15px] font-bold">
                <bdi>{group.reportedUserName || group.reportedUserId}</bdi>
              </span>
              <span className="block truncate text-xs font-bold text-ink/70">
                <bdi dir="ltr">@{group.reportedUserId}</bdi> · {formatNumber(group.reports.length)} ریپورت
              </span>
            </span>
            <RowMenu label="منوی گزارش" items={menuOf(group)} />
          </article>
        )}
      </RowList>
      {details && (
        <ReportDetailsDialog
          open={details.isOpen}
          group={details.group}
          onClose={() => setDetails({ ...details, isOpen: false })}
        />
      )}
      {restriction && (
        <UserRestrictionDialog
          open={restriction.isOpen}
          scope={restriction.scope}
          userId={restriction.group.reportedId}
          userName={restriction.group.reportedUserName || restriction.group.reportedUserId || 'کاربر'}
          // Also called when a restriction was set, by when the dialog may be open for another user.
          onClose={() => setRestriction((held) => (held === restriction ? { ...held, isOpen: false } : held))}
          onSuccess={({ timeoutUntil }) => {
            // The badge stands for timeouts only, so the end of a chat ban must not get into the
            // map.
            if (restriction.scope !== 'timeout') return;
            // A new map makes React render again, and starting from `held` keeps entries added in
            // the meantime. The id comes from the opening that sent the request, even if the
            // dialog now shows another user.
            setNewTimeouts((held) => new Map(held).set(restriction.group.reportedId, timeoutUntil));
          }}
        />
      )}
    </>
  );
}
