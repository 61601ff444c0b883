import { useLayoutEffect } from 'react';

/** Colours the system bars: black round a game, the app's blue elsewhere. */
export function useThemeColor(isDark: boolean) {
  useLayoutEffect(() => {
    const color = isDark ? '#000000' : '#1f6299';
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', color);
    document.documentElement.style.setProperty('--app-safe-area-color', color);
  }, [isDark]);
}
