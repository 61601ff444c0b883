import { isNativeShell } from '#runtime/media/platform.ts';

const isNativeAppView = () =>
  isNativeShell() || 'NuvaroAndroid' in window || navigator.userAgent.includes('; wv)');

function setAppHeightVar() {
  document.documentElement.style.setProperty('--app-height', `${Math.round(window.innerHeight)}px`);
}

/** The Android web view reports a viewport height that ignores its own bars; the window's height is true. */
export function setupNativeAppLayout() {
  if (!isNativeAppView()) return;
  document.documentElement.classList.add('native-app');
  setAppHeightVar();
  window.addEventListener('resize', setAppHeightVar);
}

async function lockPortrait() {
  try {
    await screen.orientation.lock('portrait');
  } catch {
    // Not offered here, or allowed in full screen only: the layout follows the screen.
  }
}

export function setupPortraitLock() {
  lockPortrait();
  const lockOnTouch = () => {
    window.removeEventListener('pointerdown', lockOnTouch);
    window.removeEventListener('touchstart', lockOnTouch);
    lockPortrait();
  };
  window.addEventListener('pointerdown', lockOnTouch, { once: true, passive: true });
  window.addEventListener('touchstart', lockOnTouch, { once: true, passive: true });
}
