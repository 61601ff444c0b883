/*
 * Lists payments for staff, and lets admins alone read the credit left for SMS.
 */
import { listPayments } from '../staff/orders.ts';
import type { RouteFamily } from './api.ts';

export const adminFinance: RouteFamily = (api, { outside, store }) => {
  api.staff('GET', '/admin/payments', () => listPayments(store));
  api.admin('GET', '/admin/sms/credit', () => outside.readSmsCredit());
};
