import { Navigate } from 'react-router';
import { useStore } from 'zustand';
import { getStaffHomePath, sessionStore } from '#core/session/store.ts';
import { isStaffRole } from '#rules/sharedRules.ts';
import { pageOnDemand } from '#ui/onDemand.tsx';

const FlowEditor = pageOnDemand(() => import('./page/FlowEditor.tsx').then((module) => module.FlowEditor), {
  ahead: false,
});

/** Where staff draw the bots' behaviour. */
export function BotFlowEditorPage() {
  const status = useStore(sessionStore, (session) => session.status);
  const token = useStore(sessionStore, (session) => session.token);
  const role = useStore(sessionStore, ({ user }) => user?.role);
  if (status === 'idle' || status === 'loading') return null;
  const home = getStaffHomePath(role);
  if (!token || !isStaffRole(role)) return <Navigate to={home} replace />;
  return <FlowEditor token={token} home={home} />;
}
