/*
 * Keeps one clock reading in component state and replaces it from an interval; when stopped, the
 * last reading stays on display.
 */
import { useEffect, useState } from 'react';
import { getServerNow } from './clock.ts';

/** The server's time, renewed every second while `isRunning`. */
export function useServerNow(isRunning = true): number {
  const [now, setNow] = useState(getServerNow);
  useEffect(() => {
    if (!isRunning) return;
    const clock = setInterval(() => setNow(getServerNow()), 1000);
    return () => clearInterval(clock);
  }, [isRunning]);
  return now;
}
