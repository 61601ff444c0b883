/*
 * Renders the nested routes for a signed-in user only. An undecided session renders nothing
 * instead of redirecting, so a reload keeps its address while the session is restored.
 */
import { Navigate, Outlet, useLocation } from 'react-router';
import { useStore } from 'zustand';
import { sessionStore } from '#core/session/store.ts';
import { isPaymentResult } from '../pagePlace.ts';

export function RequireAuth() {
  const status = useStore(sessionStore, (session) => session.status);
  const { pathname } = useLocation();
  if (status === 'authenticated') return <Outlet />;
  const isWaiting = status === 'idle' || status === 'loading' || isPaymentResult(pathname);
  return isWaiting ? null : <Navigate to="/" replace />;
}
