/*
 * Decides from the shared session store whether a staff panel is shown or the visitor is
 * redirected. The checks build on one another: the session has settled, it is authenticated with a
 * token, and the role fits.
 */
import { Fragment, type ReactNode } from 'react';
import { Navigate } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';

interface PanelGateProps {
  viewer: 'admin' | 'observer';
  children: ReactNode;
}

/** Each role has its own panel; everybody else is sent away. */
export function PanelGate({ viewer, children }: PanelGateProps) {
  const status = useStore(sessionStore, (session) => session.status);
  const token = useStore(sessionStore, (session) => session.token);
  const role = useStore(sessionStore, ({ user }) => user?.role);
  // Redirecting this early would send a signed-in user to the login whenever he reloads.
  if (status === 'idle' || status === 'loading') {
    return <p className="m-4 rounded-2xl bg-white p-5 text-center font-bold">Loading panel...</p>;
  }
  if (status !== 'authenticated' || !token) return <Navigate to="/login" replace />;
  if (role !== viewer) return <Navigate to="/games" replace />;
  // Another session starts with an empty panel.
  return <Fragment key={token}>{children}</Fragment>;
}
