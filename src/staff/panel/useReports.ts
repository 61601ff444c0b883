import { getAdminReports } from '#core/rest/staff/adminUsers.ts';
import type { UserId } from '#rules/records/ids.ts';
import { useEntryList } from './useEntryList.ts';

/** The inputs of `ReportsList` in both panels. */
export function useReports(token: string, isCurrent: boolean) {
  const { rows, setRows, isLoading, error } = useEntryList({
    load: getAdminReports,
    token,
    isCurrent,
    fallbackError: 'Failed to load reports',
  });
  return {
    reports: rows,
    loading: isLoading,
    error,
    token,
    onReportsDeleted: (reportedId: UserId) =>
      setRows((held) => held.filter((report) => report.reportedId !== reportedId)),
  };
}
