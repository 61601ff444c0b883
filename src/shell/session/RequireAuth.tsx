import { Navigate, Outlet } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';

export function RequireAuth() {
  const { status, token } = useStore(sessionStore);
  // With a token the server could not be asked yet: the reload that the offline dialog offers returns to this page.
  const isUndecided = status === 'idle' || status === 'loading' || (status === 'anonymous' && token !== null);
  if (isUndecided) return null;
  return status === 'authenticated' ? <Outlet /> : <Navigate to="/" replace />;
}
