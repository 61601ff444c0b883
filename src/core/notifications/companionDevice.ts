import { isNativeShell } from '#media/platform.ts';
import type { DevicePublicKeyJwk } from '#rules/records/account.ts';
import type { UserId } from '#rules/records/ids.ts';
import { API_BASE_URL, SOCKET_URL } from '../addresses.ts';
import { postAuthCompanionDevice } from '../rest/auth.ts';
import { type AndroidBridge, getAndroidBridge } from '../wrapper/androidBridge.ts';

const lookIntervalMs = 300;
const registrationWaits = 20;
const serviceWaits = 10;

/** Waits for the wrapper's methods, which appear shortly after the page has loaded; null if they never do. */
async function findBridge(methods: (keyof AndroidBridge)[], waits: number): Promise<AndroidBridge | null> {
  for (let wait = 0; ; wait += 1) {
    const bridge = getAndroidBridge();
    if (bridge && methods.every((method) => bridge[method])) return bridge;
    if (wait === waits) return null;
    await new Promise((resolve) => setTimeout(resolve, lookIntervalMs));
  }
}

/** Parses the wrapper's public key and drops all other fields. */
export function parseCompanionPublicKeyJwk(text: string): DevicePublicKeyJwk | null {
  try {
    const { kty, crv, x, y }: Partial<Record<string, unknown>> = JSON.parse(text);
    const isKey = kty === 'EC' && crv === 'P-256' && typeof x === 'string' && typeof y === 'string';
    return isKey ? { kty, crv, x, y } : null;
  } catch {
    return null;
  }
}

/** Absolute URLs, as they are used outside this page. */
const getCompanionEndpoints = () => ({
  apiUrl: new URL(API_BASE_URL, location.origin).href,
  socketUrl: SOCKET_URL || location.origin,
});

/**
 * Registers the Android wrapper's message service as its own device, so that it can connect while the app is closed.
 */
export async function ensureCompanionDeviceRegistered(token: string, userId: UserId): Promise<boolean> {
  if (!isNativeShell()) return false;
  const bridge = await findBridge(['getCompanionPublicKeyJwk', 'setCompanionToken'], registrationWaits);
  try {
    const publicKeyJwk = parseCompanionPublicKeyJwk(bridge?.getCompanionPublicKeyJwk?.() ?? '');
    if (!publicKeyJwk) return false;
    const { companionToken } = await postAuthCompanionDevice(token, publicKeyJwk);
    const { apiUrl, socketUrl } = getCompanionEndpoints();
    bridge?.setCompanionToken?.(companionToken, apiUrl, socketUrl, userId);
    return true;
  } catch (error) {
    console.error('[companion] failed to register device', error);
    return false;
  }
}

export async function startAndroidMessageService() {
  if (!isNativeShell()) return;
  const bridge = await findBridge(['startMessageService'], serviceWaits);
  bridge?.startMessageService?.();
}

export function stopAndroidMessageService() {
  if (isNativeShell()) getAndroidBridge()?.stopMessageService?.();
}

/** Some phones stop all background services unless the player exempts the app. */
export function requestAndroidBatteryOptimizationExemption() {
  if (isNativeShell()) getAndroidBridge()?.requestIgnoreBatteryOptimizations?.();
}
