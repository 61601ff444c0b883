import { preloadImage } from '#core/preloadMedia.ts';

const splashElementId = 'app-splash';
const splashMinimumMs = 600;
/** Slightly longer than the splash screen's fade of 380 ms. */
const splashRemovalMs = 420;

export const getSplashBackgroundUrl = () => '/splash/background-splash.webp';

export const preloadSplashBackground = () => preloadImage(getSplashBackgroundUrl());

export const isSplashShown = () => document.getElementById(splashElementId) !== null;

export const getSplashProgressHost = () => document.getElementById('app-splash-progress');

export function hideSplash() {
  const splash = document.getElementById(splashElementId);
  if (!splash) return;
  splash.classList.add('app-splash--hide');
  setTimeout(() => splash.remove(), splashRemovalMs);
}

/** A splash screen that only flashes looks like an error. */
export async function waitForMinimumSplash(startTime: number) {
  const left = startTime + splashMinimumMs - Date.now();
  if (left > 0) await new Promise((resolve) => setTimeout(resolve, left));
}
