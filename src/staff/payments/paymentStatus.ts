/*
 * Turns an order's status into a label, a colour and a filter box, and formats its amount and
 * date. One table holds all three for each status, so the chips and the filter cannot drift apart.
 * A status outside the table borrows the look of an expired order but belongs to no box, so it
 * disappears once a box is ticked.
 */
import type { PurchaseRecord } from '#rules/records/staffPeople.ts';
import { formatNumber } from '#ui/text/format.ts';
import { formatListDateTime } from '../lists/listTimes.ts';

/**
 * Boxes add up: with paid and pending ticked, orders of either status are shown.
 */
export interface PaymentStatusFilter {
  paid: boolean;
  failedOrExpired: boolean;
  pending: boolean;
}

export const paymentStatusFiltersKey = 'nuvaro:admin-payment-status-filters';
export const defaultPaymentStatusFilter: PaymentStatusFilter = {
  paid: false,
  failedOrExpired: false,
  pending: false,
};

export const paymentStatusFilterOptions = [
  { key: 'paid', label: 'نمایش فقط موفق' },
  { key: 'failedOrExpired', label: 'نمایش فقط ناموفق و منقضی' },
  { key: 'pending', label: 'نمایش در حال انتظار' },
] as const;

/** By status; a status that the client does not know looks like an expired order. */
const looks = {
  paid: { label: 'موفق', tone: 'green', box: 'paid' },
  pending: { label: 'در انتظار', tone: 'amber', box: 'pending' },
  failed: { label: 'ناموفق', tone: 'rose', box: 'failedOrExpired' },
  expired: { label: 'منقضی', tone: 'grey', box: 'failedOrExpired' },
} as const;

/**
 * Object.hasOwn ignores inherited names, so a status such as "constructor" is not taken for a
 * known one, as it would be with the in operator.
 */
const isKnown = (status: string): status is keyof typeof looks => Object.hasOwn(looks, status);
const lookOf = (status: string) => looks[isKnown(status) ? status : 'expired'];

export const paymentStatusLabel = (status: string) => lookOf(status).label;
export const paymentStatusTone = (status: string) => lookOf(status).tone;

/**
 * Counts the ticked boxes; zero means that no filter is active.
 */
export const countPaymentStatusFilter = (filter: PaymentStatusFilter): number =>
  paymentStatusFilterOptions.filter(({ key }) => filter[key]).length;

/** Without a ticked box every order is shown. */
export const filterPaymentsByStatus = <Payment extends { status: string }>(
  payments: readonly Payment[],
  filter: PaymentStatusFilter,
): readonly Payment[] =>
  countPaymentStatusFilter(filter) === 0
    ? payments
    : payments.filter(({ status }) => isKnown(status) && filter[looks[status].box]);

/**
 * Ten rials make one toman, so 12,345,678 rials become 1,234,568 toman after rounding.
 */
export const formatToman = (rials: number) => `${formatNumber(Math.round(rials / 10))} تومان`;

/**
 * An order that was never paid has no paidAt and shows the time of its last update.
 */
export const paymentDate = ({ paidAt, updatedAt }: Pick<PurchaseRecord, 'paidAt' | 'updatedAt'>) =>
  formatListDateTime(paidAt ?? updatedAt);
