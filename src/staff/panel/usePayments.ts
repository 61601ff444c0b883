import { getAdminPayments } from '#core/rest/staff/adminUsers.ts';
import { useEntryList } from './useEntryList.ts';

/** The inputs of `PurchasesList` in both panels. */
export function usePayments(token: string, isCurrent: boolean, fallbackError: string) {
  const { rows, isLoading, error } = useEntryList({
    load: getAdminPayments,
    token,
    isCurrent,
    fallbackError,
  });
  return { payments: rows, loading: isLoading, error };
}
