// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  postPaymentsBazaarComplete,
  postPaymentsBazaarCreate,
  postPaymentsMyketComplete,
  postPaymentsMyketCreate,
} from '../rest/payments.ts';
import { createFakeStore, type FakeStore } from './fakeStore.ts';
import {
  buyWithBazaar,
  buyWithMyket,
  countRestoredBazaarPurchases,
  countRestoredMyketPurchases,
  productTypeForSku,
} from './storeBilling.ts';

// Vitest hoists this above the imports. That matters because storeBilling.ts hands the payment
// functions to createStoreBilling while it loads, so the mocks must be in place by then.
vi.mock('../rest/payments.ts');

/**
 * Pairs each store's functions with the mocks that they call. The names must equal those in
 * storeBilling.ts, because the expected messages are built from them.
 */
const stores = {
  myket: {
    name: 'مایکت',
    buy: buyWithMyket,
    countRestored: countRestoredMyketPurchases,
    create: vi.mocked(postPaymentsMyketCreate),
    complete: vi.mocked(postPaymentsMyketComplete),
  },
  bazaar: {
    name: 'بازار',
    buy: buyWithBazaar,
    countRestored: countRestoredBazaarPurchases,
    create: vi.mocked(postPaymentsBazaarCreate),
    complete: vi.mocked(postPaymentsBazaarComplete),
  },
};

describe.each(['myket', 'bazaar'] as const)('%s', (source) => {
  const { buy, complete, countRestored, create, name } = stores[source];
  let store: FakeStore;

  beforeEach(() => {
    // Must come before any flow starts, so that the time limits of storeResults.ts run on the fake
    // clock.
    vi.useFakeTimers();
    store = createFakeStore(source);
    window.NuvaroAndroid = store.bridge;
    window.NuvaroNative = { getPlatform: () => 'android' };
    // Echoes the product key as `sku`, so `pay` asks the store for the product that the buyer
    // chose.
    create.mockImplementation(async (_token, { productKey }) => ({ orderId: 'order', sku: productKey }));
    complete.mockResolvedValue({ orderId: 'order', status: 'paid' });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.resetAllMocks();
    delete window.NuvaroAndroid;
    delete window.NuvaroNative;
  });

  /** Advances the fake timers until the flow has finished, at most by `limitMs`. */
  async function settle<T>(flow: Promise<T>, limitMs = 1000) {
    // The catch is attached before the clock moves, so a rejection on the way is never unhandled.
    // A failure becomes its message, which tests compare as a plain value.
    const outcome = flow.catch((error: unknown) => (error instanceof Error ? error.message : error));
    await vi.advanceTimersByTimeAsync(limitMs);
    return outcome;
  }
  const buyGems = () => buy('t', 'gems', 'gems_80');

  it('buys, has the server check it and uses the purchase up', async () => {
    expect(await settle(buyGems())).toEqual({ orderId: 'order', status: 'paid' });
    expect(complete).toHaveBeenCalledExactlyOnceWith('t', {
      orderId: 'order',
      tokenId: expect.stringContaining(source),
      purchaseData: expect.stringContaining('gems_80'),
      signature: 'signature',
    });
    // An empty store shows that the purchase was consumed after the server's answer.
    expect(store.purchases).toEqual([]);
  });

  // An empty refusal falls through `result.message ||` to the general text, while a filled one
  // reaches the buyer unchanged. With an empty bridge `pay` throws before it asks the store
  // anything.
  it.each([
    ['the buyer gives up', { refusal: '' }, `خرید ${name} لغو یا ناموفق شد`],
    ['the store refuses', { refusal: 'موجودی کافی نیست' }, 'موجودی کافی نیست'],
    ['the app is older', { bridge: {} }, `خرید ${name} روی این دستگاه در دسترس نیست`],
  ])('fails without asking the server when %s', async (_case, fault, text) => {
    Object.assign(store, fault);
    // `window` still holds the bridge from `beforeEach`, so a bridge replaced by `fault` has to be
    // installed again.
    window.NuvaroAndroid = { ...store.bridge, getPaymentChannel: () => source };
    expect(await settle(buyGems())).toBe(text);
    expect(complete).not.toHaveBeenCalled();
  });

  it('fails on an answer of another kind', async () => {
    const { deliver } = store;
    // Query answers keep their type, because `buy` first runs `restore`. Only then does the
    // changed type reach the check in `pay`.
    store.deliver = (result) => deliver({ ...result, type: result.type === 'query' ? 'query' : 'gift' });
    expect(await settle(buyGems())).toBe(`پاسخ نامعتبر از ${name}`);
  });

  it('gives up after three minutes; what was paid meanwhile counts at the next attempt', async () => {
    const { deliver } = store;
    store.deliver = (result) => {
      // The purchase is answered after 181 s, one second past the limit of 180 s. Other answers
      // come with the next timers.
      setTimeout(() => deliver(result), result.type === 'purchase' ? 181_000 : 0);
    };
    const timedOut = settle(buyGems(), 180_001);
    expect(await timedOut).toBe(`زمان انتظار خرید ${name} به پایان رسید`);
    // Moves the clock past the late answer. Its request id is no longer waited for, so the answer
    // is dropped and nothing is sent to the server.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(complete).not.toHaveBeenCalled();
    expect(await settle(buyGems())).toMatchObject({ status: 'paid' });
    // Still one payment: the second `buy` found the first purchase through `restore` and returned
    // its order without calling `pay`.
    expect(store.paidCount).toBe(1);
  });

  it('keeps the purchase in the store while the server refuses, and restores it once for all callers', async () => {
    // This error is thrown on at once. A repeated request would wait 3000 ms, longer than the 1000
    // ms that `settle` allows.
    complete.mockRejectedValueOnce(new Error('بعداً'));
    expect(await settle(buyGems())).toBe('بعداً');
    expect(store.purchases).toHaveLength(1);
    // Forgets the calls but keeps the resolved answer from `beforeEach`, so the restore below
    // succeeds.
    complete.mockClear();
    // Both callers get the same `running` promise, hence two counts of 1 from a single request.
    expect(await settle(Promise.all([countRestored('t'), countRestored('t')]))).toEqual([1, 1]);
    expect(complete).toHaveBeenCalledOnce();
    expect(await settle(countRestored('t'))).toBe(0);
  });

  it('restores nothing unknown, and nothing outside the app', async () => {
    const known = { tokenId: 'x', purchaseData: '{}', signature: '' };
    // Only the first entry qualifies: its key is trimmed to sub_30. The second has no known
    // prefix, and the third has an empty token.
    store.purchases = [
      { sku: ' sub_30 ', ...known },
      { sku: 'car', ...known, tokenId: 'y' },
      { sku: 'gems_80', ...known, tokenId: '' },
    ];
    delete window.NuvaroNative;
    expect(await settle(countRestored('t'))).toBe(0);
    window.NuvaroNative = { getPlatform: () => 'android' };
    expect(await settle(countRestored('t'))).toBe(1);
    // Counts the calls of both attempts, so it also proves that the one outside the app created no
    // order.
    expect(create).toHaveBeenCalledExactlyOnceWith('t', {
      productType: 'subscription',
      productKey: 'sub_30',
    });
  });
});

// Only a prefix counts: xgems_80 contains gems_ but does not start with it, so it gives null.
it('tells products by their key', () => {
  expect(['sub_30', 'gems_80', 'xgems_80'].map(productTypeForSku)).toEqual(['subscription', 'gems', null]);
});
