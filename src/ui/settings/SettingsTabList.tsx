/*
 * Renders the tab row with a single stop for the Tab key: the active tab has tabIndex 0 and the
 * others -1. Other keys go through tabAfterKey, which moves selection and focus together. The
 * element ids are built from the shared prefix and must match those in SettingsTabPanel, or the
 * ARIA links between tab and panel break.
 */
import type { KeyboardEvent } from 'react';
import { playClickSound } from '../buttons/clickSound.ts';
import { type SettingsTabId, settingsTabs, tabAfterKey } from './settingsTabs.ts';

interface SettingsTabListProps {
  id: string;
  activeTab: SettingsTabId;
  onSelect: (tab: SettingsTabId) => void;
}

export function SettingsTabList({ id, activeTab, onSelect }: SettingsTabListProps) {
  const selectByKey = (event: KeyboardEvent) => {
    const next = tabAfterKey(event.key, activeTab);
    // Keys without a function here, such as Enter, keep their normal effect and still click the
    // button.
    if (!next) return;
    event.preventDefault();
    onSelect(next);
    // Focus can move before the next render, because a tabIndex of -1 still allows focus from
    // code.
    document.getElementById(`${id}-tab-${next}`)?.focus();
  };
  return (
    <div role="tablist" aria-label="بخش‌های تنظیمات" className="tabs">
      {settingsTabs.map(({ id: tab, label }) => (
        <button
          key={tab}
          type="button"
          role="tab"
          id={`${id}-tab-${tab}`}
          aria-controls={`${id}-panel-${tab}`}
          aria-selected={tab === activeTab}
          tabIndex={tab === activeTab ? 0 : -1}
          className="tab"
          onKeyDown={selectByKey}
          onClick={() => {
            playClickSound();
            onSelect(tab);
          }}
        >
          {label}
        </button>
      ))}
    </div>
  );
}
