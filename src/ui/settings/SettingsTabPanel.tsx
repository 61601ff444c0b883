import type { ReactNode } from 'react';
import type { SettingsTabId } from './settingsTabs.ts';

interface SettingsTabPanelProps {
  /** Id of the whole sheet, from which tabs and panels take theirs. */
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
