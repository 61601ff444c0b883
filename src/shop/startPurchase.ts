import { getAppSource } from '#core/paymentChannel.ts';
import { postPaymentsCreate } from '#core/rest/payments.ts';
import type { PaymentOrder, ProductType } from '#runtime/rules/records/shop.ts';

/** Redirected: the page is on its way to the gateway. */
export type PurchaseOutcome = { redirected: true } | PaymentOrder;

export async function startPurchase(
  token: string,
  productType: ProductType,
  productKey: string,
): Promise<PurchaseOutcome> {
  const source = getAppSource();
  if (source === 'bazaar' || source === 'myket') {
    throw new Error('پرداخت درون‌برنامه‌ای روی این دستگاه در دسترس نیست');
  }
  const { paymentUrl } = await postPaymentsCreate(token, { productType, productKey });
  if (!paymentUrl) throw new Error('خطا در اتصال به درگاه پرداخت');
  location.assign(paymentUrl);
  return { redirected: true };
}
