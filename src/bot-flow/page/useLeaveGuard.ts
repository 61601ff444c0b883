import { useEffect, useEffectEvent } from 'react';
import { useBlocker } from 'react-router';

/** Asks before unsaved changes are lost: on links, on the browser's back button, and when the tab is closed. */
export function useLeaveGuard(hasUnsavedChanges: () => boolean) {
  const blocker = useBlocker(
    ({ currentLocation, nextLocation }) =>
      currentLocation.pathname !== nextLocation.pathname && hasUnsavedChanges(),
  );
  useEffect(() => {
    if (blocker.state !== 'blocked') return;
    if (confirm('تغییرات ذخیره نشده از بین می‌رود. خارج می‌شوید؟')) blocker.proceed();
    else blocker.reset();
  }, [blocker]);

  const askBrowser = useEffectEvent((event: BeforeUnloadEvent) => {
    if (hasUnsavedChanges()) event.preventDefault();
  });
  useEffect(() => {
    const ask = (event: BeforeUnloadEvent) => askBrowser(event);
    window.addEventListener('beforeunload', ask);
    return () => window.removeEventListener('beforeunload', ask);
  }, []);
}
