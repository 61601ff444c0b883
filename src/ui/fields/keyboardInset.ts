/*
 * Measures the part of the window below the visual viewport and lets React components follow it as
 * an external store.
 */
import { useSyncExternalStore } from 'react';

/** Height of the on-screen keyboard in pixels. */
export function keyboardInset(): number {
  const viewport = globalThis.window?.visualViewport;
  if (!viewport) return 0;
  // With a window of 800, a viewport of 500 and an offset of 100, 200 remain. A negative remainder
  // becomes 0.
  return Math.max(0, Math.round(window.innerHeight - viewport.height - viewport.offsetTop));
}

function subscribe(onChange: () => void): () => void {
  const end = new AbortController();
  window.addEventListener('resize', onChange, { signal: end.signal });
  window.visualViewport?.addEventListener('resize', onChange, { signal: end.signal });
  window.visualViewport?.addEventListener('scroll', onChange, { signal: end.signal });
  return () => end.abort();
}

const never = () => () => {};
const zero = () => 0;

export function useKeyboardInset(enabled = true): number {
  return useSyncExternalStore(enabled ? subscribe : never, enabled ? keyboardInset : zero, zero);
}
