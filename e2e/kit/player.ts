import type { Browser, BrowserContextOptions } from 'playwright-core';
import type { VerifyOtpAnswer } from '#rules/records/account.ts';
import { call, createDevice, createPlayer, type TestPlayer } from '#server/testPlayer.ts';
import { openPhone, type Phone, type Reachable } from './browser.ts';

/** Creates a player who uses the API from the test; `openAs` gives him a phone. */
export async function createNewPlayer(
  server: Reachable,
  phone: string,
  fullName: string,
): Promise<TestPlayer> {
  const reach = { url: server.address };
  const device = createDevice();
  const { requestId } = (await call<{ requestId: string }>(reach, 'POST', '/auth/login', { phone })).body;
  const { publicKeyJwk } = device;
  const code = await server.readCode(phone);
  const proof = { requestId, code, publicKeyJwk };
  const proved = await call<VerifyOtpAnswer>(reach, 'POST', '/auth/verify-otp', proof);
  if (!proved.body.needsProfile) throw new Error(`${phone} has an account already`);
  const registration = { ...proved.body, fullName, publicKeyJwk, appSource: 'web' };
  const { body } = await call<{ token: string; user: { id: string } }>(
    reach,
    'POST',
    '/auth/complete-registration',
    registration,
  );
  return createPlayer(reach, body, device);
}

/** Opens the app with the player's device key and session. */
export async function openAs(
  browser: Browser,
  server: Reachable,
  player: TestPlayer,
  path: string,
  screen?: BrowserContextOptions,
): Promise<Phone> {
  const phone = await openPhone(browser, 'about:blank', screen);
  // Storage can be filled only on a page of the same origin, so this empty one is served first.
  const emptyPage = { contentType: 'text/html', body: '<link rel="icon" href="data:,">' };
  await phone.page.route('**/empty', (route) => route.fulfill(emptyPage));
  await phone.page.goto(`${server.address}/empty`);
  await phone.page.evaluate(
    async ({ id, token, pem, publicKeyJwk }) => {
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
      // Tutorials that open automatically have their own tests.
      localStorage.setItem('nuvaro.appTutorial.done', id);
      for (const game of ['tictactoe', 'chess', 'quoridor', 'ludo']) {
        localStorage.setItem(`${game}TutorialSeen`, 'true');
      }
    },
    {
      id: player.id,
      token: player.token,
      pem: player.device.privateKey,
      publicKeyJwk: player.device.publicKeyJwk,
    },
  );
  await phone.page.goto(server.address + path);
  return phone;
}
