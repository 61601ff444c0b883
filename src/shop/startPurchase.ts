import { getAppSource } from '#core/paymentChannel.ts';
import { postPaymentsCreate } from '#core/rest/payments.ts';
import type { PaymentOrder, ProductType } from '#rules/records/shop.ts';

/** `redirected`: the browser is navigating to the gateway. */
export type PurchaseOutcome = { redirected: true } | PaymentOrder;

/** All purchases with money: apps from a store use its billing, all others the web gateway. */
export async function startPurchase(
  token: string,
  productType: ProductType,
  productKey: string,
): Promise<PurchaseOutcome> {
  const source = getAppSource();
  if (source === 'bazaar' || source === 'myket') {
    const { buyWithBazaar, buyWithMyket } = await import('#core/wrapper/storeBilling.ts');
    const buy = source === 'bazaar' ? buyWithBazaar : buyWithMyket;
    return buy(token, productType, productKey);
  }
  const { paymentUrl } = await postPaymentsCreate(token, { productType, productKey });
  if (!paymentUrl) throw new Error('خطا در اتصال به درگاه پرداخت');
  location.assign(paymentUrl);
  return { redirected: true };
}
