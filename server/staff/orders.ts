import type { PurchaseRecord } from '#rules/records/staffPeople.ts';
import { describeProduct } from '../shop/payments.ts';
import type { Store } from '../store.ts';

/** All orders, the latest first. The buyers of some have deleted their account. */
export function listPayments(store: Store): PurchaseRecord[] {
  const records = Array.from(store.orders.all(), (order): PurchaseRecord => {
    const buyer = store.users.get(order.userId);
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
  });
  const timeOf = ({ paidAt, updatedAt }: PurchaseRecord) => paidAt ?? updatedAt;
  return records.sort((one, other) => (timeOf(one) < timeOf(other) ? 1 : -1));
}
