import type { AndroidBridge } from './androidBridge.ts';
import type { StoreBridgeResult, StorePurchase } from './storeResults.ts';

type Answer = Omit<StoreBridgeResult, 'requestId'>;

/** Simulates an app store and the Android wrapper for tests. It keeps paid purchases until they are consumed. */
export interface FakeStore {
  bridge: AndroidBridge;
  /** Paid purchases that have not been consumed. */
  purchases: Required<StorePurchase>[];
  paidCount: number;
  /** When not null the buyer does not pay; the text is the store's message and may be empty. */
  refusal: string | null;
  /** Sends an answer to the page. Tests replace it to lose, delay or change answers. */
  deliver: (result: StoreBridgeResult) => void;
}

export function createFakeStore(
  source: 'myket' | 'bazaar',
  sign: (purchaseData: string) => string = () => 'signature',
): FakeStore {
  const reply = (requestId: string, answer: Answer) => {
    // A real wrapper answers from another thread, never inside the call.
    setTimeout(() => store.deliver({ requestId, ...answer }), 0);
  };

  function purchase(sku: string, _orderId: string, requestId: string) {
    if (store.refusal !== null)
      return reply(requestId, { type: 'purchase', ok: false, message: store.refusal });
    store.paidCount += 1;
    const tokenId = `${source}-${crypto.randomUUID()}`;
    const purchaseData = JSON.stringify({ store: source, productId: sku, purchaseToken: tokenId });
    const paid = { sku, tokenId, purchaseData, signature: sign(purchaseData) };
    store.purchases.push(paid);
    reply(requestId, { type: 'purchase', ok: true, ...paid });
  }

  function consume(requestId: string, isMeant: (purchase: StorePurchase) => boolean) {
    const ok = store.purchases.some(isMeant);
    store.purchases = store.purchases.filter((one) => !isMeant(one));
    reply(requestId, { type: 'consume', ok });
  }

  const query = (requestId: string) =>
    reply(requestId, { type: 'query', ok: true, purchases: [...store.purchases] });

  const bridges: Record<typeof source, AndroidBridge> = {
    myket: {
      getPaymentChannel: () => 'myket',
      purchaseMyketProduct: purchase,
      consumeMyketPurchase: (purchaseData, signature, requestId) =>
        consume(requestId, (one) => one.purchaseData === purchaseData && one.signature === signature),
      queryMyketPurchases: query,
    },
    bazaar: {
      getPaymentChannel: () => 'bazaar',
      purchaseBazaarProduct: purchase,
      consumeBazaarPurchase: (tokenId, requestId) => consume(requestId, (one) => one.tokenId === tokenId),
      queryBazaarPurchases: query,
    },
  };
  const callbackName = source === 'myket' ? '__nuvaroMyketResult' : '__nuvaroBazaarResult';
  const store: FakeStore = {
    bridge: bridges[source],
    purchases: [],
    paidCount: 0,
    refusal: null,
    deliver: (result) => window[callbackName]?.(result),
  };
  return store;
}
