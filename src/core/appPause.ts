/** While nobody touches the page, it asks the server nothing. */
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
