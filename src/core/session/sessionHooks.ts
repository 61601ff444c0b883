import { useStore } from 'zustand';
import { sessionStore } from './store.ts';

/** Whether requests can be sent. True from the moment that the stored token is read, before the user is loaded. */
export const useIsSignedIn = (): boolean => useStore(sessionStore, ({ token }) => token !== null);

/** For effects that last as long as a session: its token once the user is loaded, otherwise null. */
export const useLiveSessionToken = (): string | null =>
  useStore(sessionStore, ({ status, token }) => (status === 'authenticated' ? token : null));
