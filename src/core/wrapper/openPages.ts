/*
 * Opens the website or the app's store page, through the Android wrapper where it offers a method
 * for it and with the browser's own navigation otherwise.
 */
import type { AppSource } from '#rules/records/account.ts';
import { getAppSource } from '../paymentChannel.ts';
import { getAndroidBridge } from './androidBridge.ts';

const androidPackage = 'ir.nuvaro.app';

/**
 * A blank setting falls back to the page's own origin.
 */
const websiteUrl: string = import.meta.env.VITE_WEBSITE_URL?.trim() || globalThis.location?.origin;

const openApart = (url: string) => window.open(url, '_blank', 'noopener,noreferrer');

export function openWebsite() {
  const bridge = getAndroidBridge();
  if (bridge?.openInChrome) bridge.openInChrome(websiteUrl);
  else openApart(websiteUrl);
}

export function storePageUrl(source: AppSource = getAppSource()): string {
  if (source === 'myket') return `https://myket.ir/app/${androidPackage}`;
  if (source === 'bazaar') return `https://cafebazaar.ir/app/${androidPackage}`;
  return websiteUrl;
}

export function openAppUpdate() {
  const bridge = getAndroidBridge();
  if (bridge?.openStoreUpdate) {
    bridge.openStoreUpdate();
    return;
  }
  // With "noopener" `window.open` always returns null, so `opener` is cleared by hand instead.
  const opened = window.open(storePageUrl(), '_blank');
  // Null means that the browser blocked the new window, so the update page replaces this one.
  if (opened) opened.opener = null;
  else location.assign(storePageUrl());
}
