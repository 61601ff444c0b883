/*
 * Writes the orders as rows of JSON for the staff list. A generator walks the stored orders, joins
 * each with its buyer and product, and yields it before touching the next, so whoever reads the
 * rows sets the pace.
 */
import type { PurchaseRecord } from '#rules/records/staffPeople.ts';
import { describeProduct } from '../shop/payments.ts';
import type { Order } from '../store/games.ts';
import type { Store } from '../store.ts';
import { type Rows, writeRow } from './polledList.ts';

/** Staff see the latest orders only. */
const mostOrders = 5000;

/** The buyers of some have deleted their account. */
function purchaseRecord({ users }: Store, order: Order): PurchaseRecord {
  const buyer = users.get(order.userId);
  return {
    id: order.id,
    status: order.status,
    userName: buyer ? buyer.fullName : 'حساب حذف‌شده',
    userHandle: buyer?.userId ?? '',
    avatarUrl: buyer?.avatarUrl ?? null,
    description: describeProduct(order.productKey),
    amountRials: order.amountRials,
    paidAt: order.paidAt,
    updatedAt: order.updatedAt,
  };
}

/** The latest first. */
export function* writeOrderRows(store: Store): Rows {
  // Counted down after each row, so the walk ends without building a record too many.
  let left = mostOrders;
  for (const order of store.orders.fromLatest('list', 'all')) {
    yield writeRow(purchaseRecord(store, order));
    left -= 1;
    if (left === 0) return;
  }
}
