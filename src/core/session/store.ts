import { createStore } from 'zustand/vanilla';
import { createLeaveActions } from './leave.ts';
import { createProfileActions } from './profile.ts';
import { createRestoreActions } from './restore.ts';
import { noError, type SessionAccess, type SessionData, signedOutState } from './sessionState.ts';
import { createSignInActions } from './signIn.ts';

const createActions = (session: SessionAccess) => ({
  ...createRestoreActions(session),
  ...createSignInActions(session),
  ...createProfileActions(session),
  ...createLeaveActions(session),
  clearError: () => session.set(noError),
});

export type SessionState = SessionData & ReturnType<typeof createActions>;

/** The signed-in user. Not persisted: each start restores it from the stored token. */
export const sessionStore = createStore<SessionState>()((set, get) => ({
  ...signedOutState,
  status: 'idle',
  ...createActions({ get, set }),
}));

/**
 * Token for an act that starts now; empty when signed out, which the server refuses. All steps of the act keep it,
 * because staff can change accounts meanwhile.
 */
export const readSessionToken = (): string => sessionStore.getState().token ?? '';

export const getStaffHomePath = (role: string | null | undefined) =>
  role === 'observer' ? '/observer-panel' : '/panel';
