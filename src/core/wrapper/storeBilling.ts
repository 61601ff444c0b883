import { isNativeShell } from '#media/platform.ts';
import type { PaymentOrder, ProductChoice, ProductType, StorePurchaseProof } from '#rules/records/shop.ts';
import { getAppSource } from '../paymentChannel.ts';
import { isUnanswered } from '../rest/apiError.ts';
import {
  postPaymentsBazaarComplete,
  postPaymentsBazaarCreate,
  postPaymentsMyketComplete,
  postPaymentsMyketCreate,
} from '../rest/payments.ts';
import { type AndroidBridge, getAndroidBridge } from './androidBridge.ts';
import { createResultWaits, type StorePurchase } from './storeResults.ts';

const purchaseLimitMs = 180_000;
const consumeLimitMs = 60_000;
const queryLimitMs = 30_000;

interface StoreTerms {
  source: 'myket' | 'bazaar';
  /** Name of the store in messages to the user. */
  name: string;
  callbackName: '__nuvaroMyketResult' | '__nuvaroBazaarResult';
  purchaseMethod: 'purchaseMyketProduct' | 'purchaseBazaarProduct';
  queryMethod: 'queryMyketPurchases' | 'queryBazaarPurchases';
  /** Returns the call that consumes the purchase; undefined when store or purchase do not support it. */
  prepareConsume(bridge: AndroidBridge, purchase: StorePurchase): ((requestId: string) => void) | undefined;
  createOrder(token: string, choice: ProductChoice): Promise<PaymentOrder>;
  completeOrder(token: string, proof: StorePurchaseProof): Promise<PaymentOrder>;
}

export function productTypeForSku(sku: string): ProductType | null {
  if (sku.startsWith('sub_')) return 'subscription';
  return sku.startsWith('gems_') ? 'gems' : null;
}

/** `retryMs`: before a purchase without an answer is reported to the server again. */
export const billingPauses = { retryMs: 3000 };

/**
 * The player pays the store first, and the server delivers afterwards. The store keeps a purchase until it is consumed,
 * which happens only after the server has answered: an interrupted purchase is found by the next `restore` and sent to
 * the server again. The server credits each purchase once.
 */
function createStoreBilling(terms: StoreTerms) {
  const { name, purchaseMethod, queryMethod, source } = terms;
  const ask = createResultWaits(terms.callbackName, `زمان انتظار خرید ${name} به پایان رسید`);

  async function pay(sku: string, orderId: string) {
    const bridge = getAndroidBridge();
    if (!bridge?.[purchaseMethod]) throw new Error(`خرید ${name} روی این دستگاه در دسترس نیست`);
    const result = await ask(purchaseLimitMs, (requestId) =>
      bridge[purchaseMethod]?.(sku, orderId, requestId),
    );
    if (result.type !== 'purchase') throw new Error(`پاسخ نامعتبر از ${name}`);
    if (!result.ok || !result.tokenId) throw new Error(result.message || `خرید ${name} لغو یا ناموفق شد`);
    return result;
  }

  /** A purchase that fails to be consumed is found by the next `restore`. */
  async function consumeQuietly(purchase: StorePurchase) {
    const bridge = getAndroidBridge();
    const consume = bridge && terms.prepareConsume(bridge, purchase);
    if (consume) await ask(consumeLimitMs, consume).catch(() => undefined);
  }

  async function fetchPurchases(): Promise<StorePurchase[]> {
    const bridge = getAndroidBridge();
    if (!bridge?.[queryMethod]) return [];
    const result = await ask(queryLimitMs, (requestId) => bridge[queryMethod]?.(requestId));
    return (result.type === 'query' && result.ok && result.purchases) || [];
  }

  async function complete(token: string, orderId: string, purchase: StorePurchase): Promise<PaymentOrder> {
    const { tokenId, purchaseData = '', signature = '' } = purchase;
    if (!tokenId) throw new Error(`اطلاعات خرید ${name} ناقص است`);
    const send = () => terms.completeOrder(token, { orderId, tokenId, purchaseData, signature });
    // The server credits an order once. Without its answer the buyer would pay again.
    const sendAgain = async (error: unknown) => {
      if (!isUnanswered(error)) throw error;
      await new Promise((resolve) => setTimeout(resolve, billingPauses.retryMs));
      return send();
    };
    const order = await send().catch(sendAgain).catch(sendAgain);
    await consumeQuietly(purchase);
    return order;
  }

  async function bringPurchases(token: string): Promise<Map<string, PaymentOrder>> {
    const paid = new Map<string, PaymentOrder>();
    for (const purchase of await fetchPurchases()) {
      const productKey = purchase.sku?.trim() ?? '';
      const productType = productTypeForSku(productKey);
      if (!productType || !purchase.tokenId) continue;
      try {
        const { orderId } = await terms.createOrder(token, { productType, productKey });
        const order = await complete(token, orderId, purchase);
        if (order.status === 'paid') paid.set(productKey, order);
      } catch {
        // The purchase stays in the store, and the next `restore` sends it again.
      }
    }
    return paid;
  }

  let running: Promise<Map<string, PaymentOrder>> | null = null;

  /** Completes purchases that were paid but never reached the server. Returns their orders by product key. */
  async function restore(token: string): Promise<Map<string, PaymentOrder>> {
    if (!isNativeShell() || getAppSource() !== source) return new Map();
    running ??= bringPurchases(token).finally(() => {
      running = null;
    });
    return running;
  }

  return {
    countRestored: async (token: string) => (await restore(token)).size,
    async buy(token: string, productType: ProductType, productKey: string): Promise<PaymentOrder> {
      const restored = await restore(token).catch(() => null);
      const paidBefore = restored?.get(productKey);
      if (paidBefore) return paidBefore;
      const { orderId, sku = productKey } = await terms.createOrder(token, { productType, productKey });
      return complete(token, orderId, await pay(sku, orderId));
    },
  };
}

export const { buy: buyWithMyket, countRestored: countRestoredMyketPurchases } = createStoreBilling({
  source: 'myket',
  name: 'مایکت',
  callbackName: '__nuvaroMyketResult',
  purchaseMethod: 'purchaseMyketProduct',
  queryMethod: 'queryMyketPurchases',
  prepareConsume(bridge, { purchaseData, signature = '' }) {
    if (!purchaseData || !bridge.consumeMyketPurchase) return;
    return (requestId) => bridge.consumeMyketPurchase?.(purchaseData, signature, requestId);
  },
  createOrder: postPaymentsMyketCreate,
  completeOrder: postPaymentsMyketComplete,
});

export const { buy: buyWithBazaar, countRestored: countRestoredBazaarPurchases } = createStoreBilling({
  source: 'bazaar',
  name: 'بازار',
  callbackName: '__nuvaroBazaarResult',
  purchaseMethod: 'purchaseBazaarProduct',
  queryMethod: 'queryBazaarPurchases',
  prepareConsume(bridge, { tokenId }) {
    if (!tokenId || !bridge.consumeBazaarPurchase) return;
    return (requestId) => bridge.consumeBazaarPurchase?.(tokenId, requestId);
  },
  createOrder: postPaymentsBazaarCreate,
  completeOrder: postPaymentsBazaarComplete,
});
