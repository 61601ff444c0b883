import { isNativeShell } from '#runtime/media/platform.ts';
import type { AppSource } from '#runtime/rules/records/account.ts';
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

/** The app waits for the answer: a wrapper that fails to give one must not keep it from starting. */
function askWrapper(): unknown {
  try {
    return getAndroidBridge()?.getPaymentChannel?.();
  } catch {
    return null;
  }
}

export const detectPaymentChannel = (): PaymentChannel | null =>
  parsePaymentChannel(globalThis.window?.__NUVARO_PAYMENT_CHANNEL__) ?? parsePaymentChannel(askWrapper());

/** Settles how this copy of the app sells. The app waits for it before it mounts, so it never fails. */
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
    // The file is missing, late or broken: purchases then take the web gateway.
  }
}

/** Where this copy of the app came from. The store names also choose the store's billing. */
export function getAppSource(): AppSource {
  const channel = settledChannel ?? detectPaymentChannel();
  if (channel === 'bazaar' || channel === 'myket') return channel;
  return isNativeShell() ? 'direct' : 'web';
}
