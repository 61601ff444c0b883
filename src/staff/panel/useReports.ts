/*
 * Fetches the staff's reports through useStaffData and renames its results to the props that
 * ReportsList takes.
 */
import { getAdminReports } from '#core/rest/staff/adminReports.ts';
import type { UserId } from '#rules/records/ids.ts';
import type { ReportRecord } from '#rules/records/staffPeople.ts';
import { useStaffData } from '../lists/useStaffData.ts';

/**
 * Shared by all renders, so the list gets the same array until data arrives.
 */
const noReports: ReportRecord[] = [];

/** The inputs of `ReportsList` in both panels, loaded each time its tab is entered. */
export function useReports(isCurrent: boolean) {
  const { data, setData, isLoading, error } = useStaffData({
    queryKey: ['admin-reports'],
    load: getAdminReports,
    fallbackError: 'Failed to load reports',
    isCurrent,
  });
  return {
    reports: data ?? noReports,
    loading: isLoading,
    error,
    // Drops the deleted user's reports from the data already held, without a new request. If
    // nothing has loaded yet, held is undefined and stays so.
    onReportsDeleted: (reportedId: UserId) =>
      setData((held) => held?.filter((report) => report.reportedId !== reportedId)),
  };
}
