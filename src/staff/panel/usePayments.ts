import { getAdminPayments } from '#core/rest/staff/adminUsers.ts';
import type { PurchaseRecord } from '#rules/records/staffPeople.ts';
import { useStaffData } from '../lists/useStaffData.ts';

const noPayments: PurchaseRecord[] = [];

/** The inputs of `PurchasesList` in both panels, loaded each time its tab is entered. */
export function usePayments(isCurrent: boolean, fallbackError: string) {
  const { data, isLoading, error } = useStaffData({
    queryKey: ['admin-payments'],
    load: getAdminPayments,
    fallbackError,
    isCurrent,
  });
  return { payments: data ?? noPayments, loading: isLoading, error };
}
