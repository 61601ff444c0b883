/*
 * Renders a dialog about one group of reports: the reported user with the number of reports on
 * top, and below it a scrolling list with reporter, date and reason of each report. It keeps no
 * state of its own. The parent passes the group, decides by `open` whether the dialog shows, and
 * reacts to `onClose`.
 */
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { formatFaDate } from '#ui/text/dates.ts';
import { formatNumber } from '#ui/text/format.ts';
import type { ReportGroup } from './groupReports.ts';

interface ReportDetailsDialogProps {
  open: boolean;
  /**
   * Needed even while `open` is false, because the content is rendered from it either way.
   */
  group: ReportGroup;
  /**
   * Only asks for closing; the dialog stays until the parent sets `open` to false.
   */
  onClose: () => void;
}

/** Who reported a user, and why. */
export function ReportDetailsDialog({ open, group, onClose }: ReportDetailsDialogProps) {
  // In the visible names `||` lets an empty name as well as null give way to the handle. Each
  // `bdi` isolates a name or handle, so that its direction does not reorder the Persian text
  // around it. A reason that is missing or only blanks becomes a dash, and line breaks inside a
  // reason are kept.
  return (
    <AppDialog open={open} onClose={onClose} title="جزئیات گزارش‌ها" avatarType={3}>
      <div className="flex items-center gap-3 rounded-2xl bg-[#ffe9ed] p-2.5 text-start">
        <UserAvatar
          avatarUrl={group.reportedAvatarUrl}
          alt={group.reportedUserName ?? group.reportedUserId}
        />
        <div className="min-w-0 text-xs leading-5 font-bold text-ink/70">
          <p className="truncate text-base text-ink">
            <bdi>{group.reportedUserName || group.reportedUserId}</bdi>
          </p>
          <p>
            <bdi dir="ltr">@{group.reportedUserId}</bdi>
          </p>
          <p>{formatNumber(group.reports.length)} نفر ریپورت دادند</p>
        </div>
      </div>
      <ul className="mt-3 flex max-h-[45vh] flex-col gap-2 overflow-y-auto overscroll-contain text-start">
        {group.reports.map((report) => (
          <li key={report.id} className="rounded-2xl bg-white/80 p-2.5">
            <div className="flex items-center gap-2">
              <UserAvatar
                size="sm"
                avatarUrl={report.reporterAvatarUrl}
                alt={report.reporterName ?? report.reporterUserId}
              />
              <p className="min-w-0 flex-1 text-xs leading-5 font-bold text-ink/70">
                <span className="block truncate text-sm text-ink">
                  <bdi>{report.reporterName || report.reporterUserId}</bdi>
                </span>
                <bdi dir="ltr">@{report.reporterUserId}</bdi>
              </p>
              <time className="self-start text-xs font-bold text-ink/70">
                {formatFaDate(report.createdAt)}
              </time>
            </div>
            <p dir="auto" className="mt-1.5 text-sm leading-6 break-words whitespace-pre-wrap">
              {report.reason?.trim() || '—'}
            </p>
          </li>
        ))}
      </ul>
    </AppDialog>
  );
}
