/*
 * Puts the observer panel, imported dynamically, behind a gate that opens only for the role
 * 'observer'.
 */
import { pageOnDemand } from '#ui/onDemand.tsx';
import { PanelGate } from './PanelGate.tsx';

const ObserverPanel = pageOnDemand(
  () => import('./panel/ObserverPanel.tsx').then((module) => module.ObserverPanel),
  { ahead: false },
);

export function ObserverPanelPage() {
  return (
    <PanelGate viewer="observer">
      <ObserverPanel />
    </PanelGate>
  );
}
