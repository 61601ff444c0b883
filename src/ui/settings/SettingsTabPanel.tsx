import type { ReactNode } from 'react';
import type { SettingsTabId } from './settingsTabs.ts';

interface SettingsTabPanelProps {
  /** Id of the sheet, from which the ids of tabs and panels are derived. */
  id: string;
  tab: SettingsTabId;
  activeTab: SettingsTabId;
  children: ReactNode;
}

export function SettingsTabPanel({ id, tab, activeTab, children }: SettingsTabPanelProps) {
  return (
    <div
      role="tabpanel"
      id={`${id}-panel-${tab}`}
      aria-labelledby={`${id}-tab-${tab}`}
      hidden={tab !== activeTab}
      className="space-y-4"
    >
      {children}
    </div>
  );
}
