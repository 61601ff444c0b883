import { Navigate, Outlet } from 'react-router';
import { useStore } from 'zustand';
import { isSessionUndecided } from '#core/session/sessionState.ts';
import { sessionStore } from '#core/session/store.ts';

export function RequireAuth() {
  const isUndecided = useStore(sessionStore, isSessionUndecided);
  const isSignedIn = useStore(sessionStore, ({ status }) => status === 'authenticated');
  // The reload that the offline dialog offers returns to this page.
  if (isUndecided) return null;
  return isSignedIn ? <Outlet /> : <Navigate to="/" replace />;
}
