import { isNativeShell } from '#media/platform.ts';
import type { AppSource } from '#rules/records/account.ts';
import { getAndroidBridge } from './wrapper/androidBridge.ts';

export type PaymentChannel = 'bazaar' | 'myket' | 'direct';

declare global {
  interface Window {
    __NUVARO_PAYMENT_CHANNEL__?: unknown;
  }
}

const flavorTimeoutMs = 2000;

let settledChannel: PaymentChannel | null = null;

export const parsePaymentChannel = (value: unknown): PaymentChannel | null =>
  value === 'bazaar' || value === 'myket' || value === 'direct' ? value : null;

/** Null when the wrapper's method throws: the app must start all the same. */
function askWrapper(): unknown {
  try {
    return getAndroidBridge()?.getPaymentChannel?.();
  } catch {
    return null;
  }
}

export const detectPaymentChannel = (): PaymentChannel | null =>
  parsePaymentChannel(globalThis.window?.__NUVARO_PAYMENT_CHANNEL__) ?? parsePaymentChannel(askWrapper());

/** Determines which payment method this copy of the app uses. Awaited before the app mounts, so it never rejects. */
export async function initPaymentChannel() {
  settledChannel = detectPaymentChannel();
  if (settledChannel) return;
  try {
    const response = await fetch(`${import.meta.env.BASE_URL}flavor.json`, {
      cache: 'no-store',
      signal: AbortSignal.timeout(flavorTimeoutMs),
    });
    if (!response.ok) return;
    const flavor: { paymentChannel?: unknown } | null = await response.json();
    settledChannel = parsePaymentChannel(flavor?.paymentChannel);
    if (settledChannel) window.__NUVARO_PAYMENT_CHANNEL__ = settledChannel;
  } catch {
    // Missing, late or invalid file: purchases use the web gateway.
  }
}

/** The store or site that distributed this copy of the app. It also selects the store's billing. */
export function getAppSource(): AppSource {
  const channel = settledChannel ?? detectPaymentChannel();
  if (channel === 'bazaar' || channel === 'myket') return channel;
  return isNativeShell() ? 'direct' : 'web';
}
