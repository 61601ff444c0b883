/** True while nobody uses the page, which then sends no requests. */
let isPaused = false;
const listeners = new Set<() => void>();

export const isAppPaused = () => isPaused;

export function setAppPaused(value: boolean) {
  if (value === isPaused) return;
  isPaused = value;
  for (const listener of listeners) listener();
}

export function subscribeAppPaused(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
