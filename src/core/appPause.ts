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

const longTasks = new Set<symbol>();

/**
 * For work that needs the server although nobody touches the screen: the app is not paused before the returned function
 * is called.
 */
export function startLongTask(): () => void {
  const task = Symbol('task');
  longTasks.add(task);
  return () => void longTasks.delete(task);
}

export const hasLongTask = () => longTasks.size > 0;
