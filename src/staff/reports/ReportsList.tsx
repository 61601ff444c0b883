import type { ReportRecord } from '#runtime/rules/records/staffPeople.ts';
import { ComingSoon } from '../panel/ComingSoon.tsx';

interface ReportsListProps {
  reports: readonly ReportRecord[];
  loading: boolean;
  error: string | null;
  token: string;
  /** All reports against this user were deleted. */
  onReportsDeleted: (reportedId: string) => void;
}

export function ReportsList(_props: ReportsListProps) {
  return <ComingSoon />;
}
