import { version } from '../../package.json';

/** Global object through which the Android wrapper offers its plugins; undefined in a browser. */
export interface NativeRuntime {
  isNativePlatform?: () => boolean;
  getPlatform?: () => string;
  Plugins?: Record<string, unknown>;
}

declare global {
  interface Window {
    NuvaroNative?: NativeRuntime;
  }
  interface Navigator {
    /** iOS: true when the page was opened from the home screen. */
    standalone?: boolean;
  }
}

export const appVersion = version.trim() || '1.0.0';

/** Window event without a payload: a new release was saved, so the server settings should be requested again. */
export const appReleaseUpdatedKey = 'nuvaro:appReleaseUpdated';

const dismissedUpdateKey = 'nuvaro:dismissedUpdateVersion';

export const isCurrentAppVersion = (version: string) => version.trim() === appVersion;

/** Also holds without storage, until the page is closed. */
let dismissedUpdate: string | null = null;

export function getDismissedUpdateVersion(): string | null {
  try {
    return dismissedUpdate ?? localStorage.getItem(dismissedUpdateKey);
  } catch {
    return null;
  }
}

export function setDismissedUpdateVersion(version: string) {
  dismissedUpdate = version;
  try {
    localStorage.setItem(dismissedUpdateKey, version);
  } catch {
    // Without storage the update is offered again on the next visit.
  }
}

export function isNativeShell(): boolean {
  const native = globalThis.window?.NuvaroNative;
  if (!native) return false;
  if (native.isNativePlatform) return native.isNativePlatform();
  const platform = native.getPlatform?.();
  return platform === 'android' || platform === 'ios';
}

export function isDevHost(): boolean {
  if (isNativeShell()) return false;
  return ['localhost', '127.0.0.1', '[::1]', '::1'].includes(location.hostname);
}

export function isIos(): boolean {
  const agent = navigator.userAgent.toLowerCase();
  if (/iphone|ipad|ipod/.test(agent)) return true;
  return agent.includes('macintosh') && navigator.maxTouchPoints > 1;
}

export const isStandalone = () =>
  matchMedia('(display-mode: standalone)').matches || navigator.standalone === true;

export const isIosStandalone = () => isIos() && isStandalone();

export const isIosBrowser = () => isIos() && !isStandalone();

/** Reloads the page from the server, bypassing every cache. */
export async function hardReload() {
  const now = String(Date.now());
  try {
    await fetch(`${location.origin}/?__bust=${now}`, {
      cache: 'reload',
      headers: { Pragma: 'no-cache', 'Cache-Control': 'no-cache' },
    });
  } catch {
    // Offline: the reload below still helps if only a cached copy was broken.
  }
  try {
    const names = await caches.keys();
    await Promise.allSettled(names.map((name) => caches.delete(name)));
  } catch {
    // The Cache API is missing or blocked.
  }
  const address = new URL(location.href);
  address.searchParams.set('__v', now);
  location.replace(address.href);
}
