/*
 * Shows a setting that cannot be changed yet: a dimmed row with a lock and a disabled switch whose
 * change handler does nothing. The position of the switch is whatever the caller passes and is not
 * read from a store here.
 */
import { ToggleSwitch } from '../buttons/ToggleSwitch.tsx';
import { LockIcon } from './LockIcon.tsx';

interface ComingSoonSettingRowProps {
  label: string;
  checked: boolean;
}

export function ComingSoonSettingRow({ label, checked }: ComingSoonSettingRowProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would ask for a legend.
    <div
      role="group"
      aria-label={label}
      aria-disabled="true"
      title="به‌زودی"
      className="setting-row opacity-60"
    >
      <LockIcon />
      <span className="flex-1">{label}</span>
      <ToggleSwitch checked={checked} disabled onChange={() => {}} aria-label={label} />
    </div>
  );
}
