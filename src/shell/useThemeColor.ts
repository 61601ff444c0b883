import { useLayoutEffect } from 'react';

/** Colour of the system bars: black in a match, blue elsewhere. */
export function useThemeColor(isDark: boolean) {
  useLayoutEffect(() => {
    const color = isDark ? '#000000' : '#1f6299';
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', color);
    document.documentElement.style.setProperty('--app-safe-area-color', color);
  }, [isDark]);
}
