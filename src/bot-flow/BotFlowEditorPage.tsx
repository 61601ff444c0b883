/*
 * Shows the flow editor only to signed-in staff: nothing is drawn while the session is unsettled,
 * and everyone else is sent to the home path for their role. The editor's own code is fetched
 * through a dynamic import.
 */
import { Navigate } from 'react-router';
import { useStore } from 'zustand';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { pageOnDemand } from '#ui/onDemand.tsx';

const FlowEditor = pageOnDemand(() => import('./page/FlowEditor.tsx').then((module) => module.FlowEditor), {
  ahead: false,
});

/** Where staff draw the bots' behaviour. */
export function BotFlowEditorPage() {
  const status = useStore(sessionStore, (session) => session.status);
  const isSignedIn = useIsSignedIn();
  const role = useStore(sessionStore, ({ user }) => user?.role);
  // The role isn't known yet, and redirecting now could send staff away on a reload.
  if (status === 'idle' || status === 'loading') return null;
  const home = getStaffHomePath(role);
  if (!isSignedIn || !isStaffRole(role)) return <Navigate to={home} replace />;
  return <FlowEditor home={home} />;
}
