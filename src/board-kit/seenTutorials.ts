import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

/** Tutorials closed since the page was opened. Local storage, which remembers them for longer, may be full. */
const closedStore = createStore<{ keys: readonly string[] }>()(() => ({ keys: [] }));

function isStored(key: string): boolean {
  try {
    return Boolean(localStorage.getItem(key));
  } catch {
    // Without storage it counts as seen, or it would open at every start of the app.
    return true;
  }
}

/**
 * True once the user has closed the tutorial with this key on this device, and when there is none that opens by itself.
 */
export const useIsTutorialSeen = (key: string | undefined): boolean =>
  useStore(closedStore, ({ keys }) => key === undefined || keys.includes(key) || isStored(key));

export function markTutorialSeen(key: string) {
  closedStore.setState(({ keys }) => ({ keys: [...keys, key] }));
  try {
    localStorage.setItem(key, 'true');
  } catch {
    // It stays closed until the app is started again.
  }
}
