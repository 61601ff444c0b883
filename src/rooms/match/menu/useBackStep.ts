import { useEffect, useEffectEvent } from 'react';

/** Answers the Android wrapper's back button while the match page is shown; false leaves the press to the shell. */
export function useBackStep(goBack: () => boolean) {
  const handle = useEffectEvent(goBack);
  useEffect(() => {
    window.__nuvaroGameBackHandler = () => handle();
    return () => {
      delete window.__nuvaroGameBackHandler;
    };
  }, []);
}
