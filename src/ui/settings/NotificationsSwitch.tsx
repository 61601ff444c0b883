/*
 * Connects a switch to the stored notification setting and to the slower work behind it. The
 * position comes from the store, so it moves as soon as switchNotifications writes the setting,
 * while the subscription work is still running.
 */
import { useState } from 'react';
import { useStore } from 'zustand';
import { settingsStore } from '#core/settings/store.ts';
import { ToggleSwitch } from '../buttons/ToggleSwitch.tsx';
import { switchNotifications } from './switchNotifications.ts';

export function NotificationsSwitch({ label }: { label: string }) {
  const enabled = useStore(settingsStore, (settings) => settings.notificationsEnabled);
  const [isWorking, setIsWorking] = useState(false);
  const change = async (next: boolean) => {
    // Disables the switch until the work ends, so quick taps cannot start a subscribe and an
    // unsubscribe that overlap.
    setIsWorking(true);
    await switchNotifications(next);
    setIsWorking(false);
  };
  return (
    <div className="setting-row">
      <span className="flex-1">{label}</span>
      <ToggleSwitch
        checked={enabled}
        disabled={isWorking}
        onChange={(next) => void change(next)}
        aria-label={label}
      />
    </div>
  );
}
