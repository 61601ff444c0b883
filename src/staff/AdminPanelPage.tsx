/*
 * Puts the admin panel, imported dynamically, behind a gate that opens only for the role 'admin'.
 */
import { pageOnDemand } from '#ui/onDemand.tsx';
import { PanelGate } from './PanelGate.tsx';

const AdminPanel = pageOnDemand(() => import('./panel/AdminPanel.tsx').then((module) => module.AdminPanel), {
  ahead: false,
});

export function AdminPanelPage() {
  return (
    <PanelGate viewer="admin">
      <AdminPanel />
    </PanelGate>
  );
}
