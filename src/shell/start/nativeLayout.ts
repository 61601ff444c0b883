import { isNativeShell } from '#media/platform.ts';

const isNativeAppView = () =>
  isNativeShell() || 'NuvaroAndroid' in window || navigator.userAgent.includes('; wv)');

function setAppHeightVar() {
  document.documentElement.style.setProperty('--app-height', `${Math.round(window.innerHeight)}px`);
}

/** The Android web view reports a viewport height that ignores the system bars; `innerHeight` is correct. */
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
    // Locking the orientation is not supported, or in full screen only.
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
