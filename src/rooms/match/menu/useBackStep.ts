import { useEffect, useEffectEvent } from 'react';

/** Handles the Android back button while the match page is shown. When `goBack` returns false, the shell handles it. */
export function useBackStep(goBack: () => boolean) {
  const handle = useEffectEvent(goBack);
  useEffect(() => {
    window.__nuvaroGameBackHandler = () => handle();
    return () => {
      delete window.__nuvaroGameBackHandler;
    };
  }, []);
}
