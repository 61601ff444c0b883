/*
 * Checks which orders the ticked boxes let through and how amounts in rial are written as toman.
 */
import { expect, test } from 'vitest';
import { defaultPaymentStatusFilter, filterPaymentsByStatus, formatToman } from './paymentStatus.ts';

/**
 * "refunded" is a status without an entry in the client's table, so it appears only while no box
 * is ticked.
 */
const payments = ['pending', 'refunded', 'paid', 'expired', 'failed'].map((status) => ({ status }));

test.each([
  [{}, ['pending', 'refunded', 'paid', 'expired', 'failed']],
  [{ paid: true }, ['paid']],
  [{ failedOrExpired: true }, ['expired', 'failed']],
  [{ paid: true, pending: true }, ['pending', 'paid']],
  [{ paid: true, failedOrExpired: true, pending: true }, ['pending', 'paid', 'expired', 'failed']],
])('the boxes %j show %j', (boxes, shown) => {
  const filtered = filterPaymentsByStatus(payments, { ...defaultPaymentStatusFilter, ...boxes });
  expect(filtered.map(({ status }) => status)).toEqual(shown);
});

test('rials are rounded to whole toman', () => {
  // 14 rials are 1.4 toman and give 1; 15 are 1.5 and round up to 2.
  expect([14, 15, 12_345_678].map(formatToman)).toEqual(['1 تومان', '2 تومان', '1,234,568 تومان']);
});
