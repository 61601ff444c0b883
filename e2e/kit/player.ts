import type { BrowserContextOptions, Page } from 'playwright-core';
import type { GraphicsQuality } from '#core/settings/graphics.ts';
import { firstTutorials } from '#rules/firstTutorials.ts';
import type { DevicePublicKeyJwk } from '#rules/records/account.ts';
import type { Reachable, TestPlayer } from '#server/testPlayer.ts';
import { type Browser, openPhone, type Phone } from './browser.ts';

/** A page of any browser. */
interface Evaluating {
  evaluate<Argument>(run: (argument: Argument) => Promise<void> | void, argument: Argument): Promise<void>;
}

/** Tutorials that open automatically have their own tests. */
export const skipTutorials = (page: Evaluating, userId: string) =>
  page.evaluate(
    ({ keys, userId }) => {
      localStorage.setItem('nuvaro.appTutorial.done', userId);
      for (const key of keys) localStorage.setItem(key, 'true');
    },
    { keys: Object.values(firstTutorials), userId },
  );

/** Instead of the quality that fits the machine, which draws by software. Takes effect when the page is loaded. */
export const chooseQuality = (page: Page, graphicsQuality: GraphicsQuality) =>
  page.evaluate(
    (settings) => localStorage.setItem('nuvaro-settings', settings),
    JSON.stringify({ graphicsQuality, graphicsQualityManual: true }),
  );

interface StoredSession {
  token: string;
  /** The device's private key. */
  pem: string;
  publicKeyJwk: DevicePublicKeyJwk;
}

/** Stores the player's device key and session, on an open page of the server's address. */
export async function storeSession(page: Evaluating, player: TestPlayer) {
  await page.evaluate(
    async ({ token, pem, publicKeyJwk }: StoredSession) => {
      const algorithm = { name: 'ECDSA', namedCurve: 'P-256' };
      const der = Uint8Array.from(atob(pem.replace(/-----.*?-----|\s/g, '')), (letter) =>
        letter.charCodeAt(0),
      );
      const deviceKeyPair = {
        privateKey: await crypto.subtle.importKey('pkcs8', der, algorithm, false, ['sign']),
        publicKey: await crypto.subtle.importKey('jwk', publicKeyJwk, algorithm, true, ['verify']),
      };
      const database = await new Promise<IDBDatabase>((resolve, reject) => {
        const opening = indexedDB.open('nuvaro-auth', 1);
        opening.onupgradeneeded = () => opening.result.createObjectStore('keyval');
        opening.onsuccess = () => resolve(opening.result);
        opening.onerror = () => reject(opening.error);
      });
      const writing = database.transaction('keyval', 'readwrite');
      writing.objectStore('keyval').put(deviceKeyPair, 'deviceKeyPair');
      writing.objectStore('keyval').put(token, 'authToken');
      await new Promise((resolve) => {
        writing.oncomplete = resolve;
      });
      database.close();
    },
    {
      token: player.token,
      pem: player.device.privateKey,
      publicKeyJwk: player.device.publicKeyJwk,
    },
  );
  await skipTutorials(page, player.id);
}

/** Opens the app with the player's device key and session. */
export async function openAs(
  browser: Browser,
  server: Pick<Reachable, 'url'>,
  player: TestPlayer,
  path: string,
  screen?: BrowserContextOptions,
): Promise<Phone> {
  const phone = await openPhone(browser, 'about:blank', screen);
  // Storage can be filled only on a page of the same origin, so this empty one is served first.
  const emptyPage = { contentType: 'text/html', body: '<link rel="icon" href="data:,">' };
  await phone.page.route('**/empty', (route) => route.fulfill(emptyPage));
  await phone.page.goto(`${server.url}/empty`);
  await storeSession(phone.page, player);
  await phone.page.goto(server.url + path);
  return phone;
}
