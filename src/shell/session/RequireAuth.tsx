import { Navigate, Outlet } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';

export function RequireAuth() {
  const status = useStore(sessionStore, (session) => session.status);
  if (status === 'idle' || status === 'loading') return null;
  return status === 'authenticated' ? <Outlet /> : <Navigate to="/" replace />;
}
