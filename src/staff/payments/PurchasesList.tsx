/*
 * Lists payment orders as rows of fixed height, narrowed by a status filter that is kept in
 * storage. The payments come in as props, the filter is applied to them here, and the status
 * helpers supply each row's wording and colours. The dialog edits a draft, and the list changes
 * only when onApply passes the new filter to setFilter.
 */
import { useMemo, useState } from 'react';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { initialsOf } from '#people/names.ts';
import type { PurchaseRecord } from '#rules/records/staffPeople.ts';
import { CheckRows } from '../lists/CheckRow.tsx';
import { FilterButton } from '../lists/FilterButton.tsx';
import { FilterDialog } from '../lists/FilterDialog.tsx';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { RowList } from '../lists/RowList.tsx';
import { StaffChip } from '../lists/StaffChip.tsx';
import { useStoredFilter } from '../lists/storedFilter.ts';
import {
  countPaymentStatusFilter,
  defaultPaymentStatusFilter,
  filterPaymentsByStatus,
  formatToman,
  paymentDate,
  paymentStatusFilterOptions,
  paymentStatusFiltersKey,
  paymentStatusLabel,
  paymentStatusTone,
} from './paymentStatus.ts';

/**
 * RowList receives this as the height of each row, so a row's content must fit into it:
 * PurchaseRow fills the height and truncates its name and description.
 */
const rowHeight = 84;
const idOf = ({ id }: PurchaseRecord) => id;

interface PurchasesListProps {
  payments: PurchaseRecord[];
  loading: boolean;
  error: string | null;
}

/** All players' payment orders, as the server sorted them. */
export function PurchasesList({ payments, loading, error }: PurchasesListProps) {
  const [filter, setFilter] = useStoredFilter(paymentStatusFiltersKey, defaultPaymentStatusFilter);
  const [isFilterOpen, setFilterOpen] = useState(false);
  // Filters again only when the payments or the filter change, not when the dialog opens or
  // closes.
  const shown = useMemo(() => filterPaymentsByStatus(payments, filter), [payments, filter]);

  // The loading and error notices replace the whole view only while there are no payments. During
  // a reload, or after one that failed, the rows already held stay on screen.
  if (payments.length === 0 && loading) return <ListNotice text="در حال بارگذاری خریدها..." />;
  if (payments.length === 0 && error) return <ErrorNotice text={error} />;
  // An empty list and a filter that matches nothing get different notices. The filter button stays
  // in both cases, so the staff can untick a box that hides everything. The filter's JSON is the
  // key of RowList, so applying another filter mounts a fresh list rather than reusing the state
  // of the old one.
  return (
    <>
      <div className="flex shrink-0 justify-end">
        <FilterButton
          label="فیلتر خریدها"
          count={countPaymentStatusFilter(filter)}
          onClick={() => setFilterOpen(true)}
        />
      </div>
      {payments.length === 0 && <ListNotice text="هنوز سفارشی ثبت نشده است." />}
      {payments.length > 0 && shown.length === 0 && <ListNotice text="سفارشی با این فیلتر پیدا نشد." />}
      {shown.length > 0 && (
        <RowList key={JSON.stringify(filter)} rows={shown} rowHeight={rowHeight} keyOf={idOf}>
          {(payment) => <PurchaseRow payment={payment} />}
        </RowList>
      )}
      <FilterDialog
        open={isFilterOpen}
        title="فیلتر خریدها"
        filter={filter}
        defaults={defaultPaymentStatusFilter}
        onApply={setFilter}
        onClose={() => setFilterOpen(false)}
      >
        {(draft, change) => (
          <CheckRows options={paymentStatusFilterOptions} checked={draft} onChange={change} />
        )}
      </FilterDialog>
    </>
  );
}

/**
 * One order. The avatar's initials come from the handle when the name is empty, and the handle
 * with its dot is left out when there is none.
 */
function PurchaseRow({ payment }: { payment: PurchaseRecord }) {
  const { amountRials, avatarUrl, description, status, userHandle, userName } = payment;
  // Used for both the status chip and the amount chip, so that the two agree in colour.
  const tone = paymentStatusTone(status);
  return (
    <article className="flex h-full items-center gap-2.5 px-2">
      <UserAvatar size="sm" avatarUrl={avatarUrl} alt={initialsOf(userName || userHandle)} />
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1.5">
          <bdi className="truncate text-[15px] font-bold">{userName}</bdi>
          <StaffChip text={paymentStatusLabel(status)} tone={tone} className="shrink-0" />
        </span>
        <span className="block truncate text-xs font-bold text-ink/70">
          {description}
          {userHandle && (
            <>
              {' · '}
              <bdi dir="ltr">@{userHandle}</bdi>
            </>
          )}
        </span>
        <span className="block text-xs font-bold text-ink/70">{paymentDate(payment)}</span>
      </span>
      <StaffChip text={formatToman(amountRials)} tone={tone} className="shrink-0 px-2! py-1! text-[13px]!" />
    </article>
  );
}
