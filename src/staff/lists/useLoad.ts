import { useEffect, useEffectEvent } from 'react';

/** Calls `load` at once, and again when `key` changes. After that, `isCurrent` is false for the earlier call. */
export function useLoad(key: string, load: (isCurrent: () => boolean) => Promise<void>) {
  const start = useEffectEvent(load);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another key loads anew.
  useEffect(() => {
    let isCurrent = true;
    void start(() => isCurrent);
    return () => {
      isCurrent = false;
    };
  }, [key]);
}
