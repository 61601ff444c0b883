/*
 * Breaks a purchase off at one point and its restore at another, for each pair of the points in
 * `faults`, and checks that the player gets the gems exactly once. A case loads the billing module
 * three times: to buy, to restore with a second fault, and to restore undisturbed. The fake store
 * and the server live on between these loads, as they would when a phone restarts the app.
 * `startApp` undoes earlier faults, so a fault is set after it and lasts until the next start. A
 * closed app is a flow that never settles, and `watch` then stops waiting through `appClosed`.
 */
import { createPrivateKey, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { createFakeStore, type FakeStore } from '#core/wrapper/fakeStore.ts';
import { Refusal } from '#server/refusal.ts';
import { signIn, startTestServer, type TestPlayer, type TestServer } from '#server/testPlayer.ts';

/* Runs the app's store billing against a real server and a simulated app store. */

let server: TestServer;
let player: TestPlayer;
let store: FakeStore;
let phoneCount = 0;
let isStoreCheckDown = false;

// Vitest hoists this above the imports, before `player` has a value. That works because the
// variable is read only when a token is asked for, which also makes the token follow the player of
// the current case.
vi.mock('#core/credentials/deviceKey.ts', () => ({ createProofToken: async () => player.device.prove() }));

beforeAll(async () => {
  server = await startTestServer();
  const { outside } = server.context;
  const { verifyPurchase } = outside;
  // The flag is read at each call, so a fault can switch the check off and on while the server
  // keeps running.
  outside.verifyPurchase = (channel, proof) => {
    if (isStoreCheckDown) throw new Refusal('بعداً', 503);
    return verifyPurchase(channel, proof);
  };
  vi.stubEnv('VITE_API_BASE_URL', `${server.url}/api`);
  // The page logs the refusals that these cases provoke.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(console, 'trace').mockImplementation(() => undefined);
});
afterAll(() => server.close());

/** Simulates that the app is closed: pending operations are never continued. */
let closeApp: () => void;
let appClosed: Promise<void>;
const closeAppThere = () => {
  closeApp();
  // A rejection would run the error handling of the billing code, which a closed app can't do.
  return new Promise<never>(() => undefined);
};

const isCompletion = (input: unknown) => String(input).endsWith('/complete');
const realFetch = globalThis.fetch;

const loseAnswers = (type: string) => {
  // Wraps the delivery that `startApp` has just set; results of other types still reach the app.
  const { deliver } = store;
  store.deliver = (result) => (result.type === type ? closeApp() : deliver(result));
};

/** Points at which the app is closed or goes offline. */
const faults: Record<string, () => void> = {
  'nowhere at all': () => undefined,
  'before the store has told the app of the payment': () => loseAnswers('purchase'),
  'before the server has heard of it': () => {
    vi.stubGlobal('fetch', (input: string, init: RequestInit) =>
      isCompletion(input) ? closeAppThere() : realFetch(input, init),
    );
  },
  'before the server has checked it': () => {
    isStoreCheckDown = true;
  },
  'before the server has answered': () => {
    vi.stubGlobal('fetch', async (input: string, init: RequestInit) => {
      // The request goes through first, so the server has already acted when the app disappears.
      const response = await realFetch(input, init);
      return isCompletion(input) ? closeAppThere() : response;
    });
  },
  'inside the answer of the server': () => {
    vi.stubGlobal('fetch', async (input: string, init: RequestInit) => {
      const response = await realFetch(input, init);
      // Here the app stays open and sees a network failure, so the flow has to end by itself.
      if (isCompletion(input)) throw new TypeError('Failed to fetch');
      return response;
    });
  },
  'before the store has heard that it is used up': () => {
    window.NuvaroAndroid = {
      ...store.bridge,
      consumeMyketPurchase: closeApp,
      consumeBazaarPurchase: closeApp,
    };
  },
  'before the store has confirmed that it is used up': () => loseAnswers('consume'),
};

/** Loads the app anew in the wrapper, with working connections. */
async function startApp(source: 'myket' | 'bazaar') {
  // Makes the import below evaluate the module again, so nothing it held in memory survives the
  // restart.
  vi.resetModules();
  appClosed = new Promise((resolve) => {
    closeApp = resolve;
  });
  vi.stubGlobal('fetch', realFetch);
  isStoreCheckDown = false;
  const page = { NuvaroAndroid: store.bridge, NuvaroNative: { getPlatform: () => 'android' } };
  vi.stubGlobal('window', page);
  const callbackName = source === 'myket' ? '__nuvaroMyketResult' : '__nuvaroBazaarResult';
  // The callback is looked up at each delivery; a result that comes while there is none is
  // dropped.
  store.deliver = (result) => window[callbackName]?.(result);
  const billing = await import('#core/wrapper/storeBilling.ts');
  billing.billingPauses.retryMs = 1;
  const isMyket = source === 'myket';
  return {
    buy: isMyket ? billing.buyWithMyket : billing.buyWithBazaar,
    restore: isMyket ? billing.countRestoredMyketPurchases : billing.countRestoredBazaarPurchases,
  };
}

/** Waits until the flow has ended or the app was closed. */
const watch = (flow: Promise<unknown>) => Promise.race([flow.catch(() => undefined), appClosed]);

const gems = () => server.context.store.users.get(player.id)?.gem;

describe.each(['myket', 'bazaar'] as const)('a purchase in %s', (source) => {
  beforeEach(async () => {
    // A new number means a new player, so the sums of 80 and 160 gems start from zero. The first
    // case gets the ending 0000001.
    phoneCount += 1;
    player = await signIn(server, `+98916${String(phoneCount).padStart(7, '0')}`);
    const key = readFileSync(join(server.context.options.dataFolder, 'test-store-key.pem'));
    store = createFakeStore(source, (text) =>
      sign('sha256', Buffer.from(text), createPrivateKey(key)).toString('base64'),
    );
  });

  const names = Object.keys(faults);
  test.each(names.flatMap((first) => names.map((second) => [first, second] as const)))(
    'that breaks off %s, and its restore %s, is credited once',
    async (first, second) => {
      const buyer = await startApp(source);
      faults[first]?.();
      await watch(buyer.buy(player.token, 'gems', 'gems_80'));
      // The store has taken the money whichever fault was set, so the gems are owed from here on.
      expect(store.paidCount).toBe(1);

      const interrupted = await startApp(source);
      faults[second]?.();
      await watch(interrupted.restore(player.token));

      // No fault and no `watch` this time: a restore that fails must fail the test.
      const last = await startApp(source);
      await last.restore(player.token);
      expect([gems(), store.purchases]).toEqual([80, []]);

      // The next purchase must be a new one, neither dropped nor confused with the last.
      expect(await last.buy(player.token, 'gems', 'gems_80')).toMatchObject({ status: 'paid' });
      expect([gems(), store.paidCount, store.purchases]).toEqual([160, 2, []]);
    },
  );
});
