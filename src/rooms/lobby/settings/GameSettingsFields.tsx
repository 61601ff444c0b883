/*
 * Draws one field for each setting that the game declares. It keeps no values itself: an edit goes
 * to the parent as a whole new values object and comes back through the props. The kind of a
 * setting decides its control.
 */
import { useId } from 'react';
import type { GameSetting } from '#board-kit/gameLobby.ts';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { NumberValueField } from '#ui/fields/NumberValueField.tsx';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { gameSettingsOf, refuseSetting, type SettingsDraft } from './roomSettings.ts';

interface GameSettingsFieldsProps {
  gameSlug: string;
  values: SettingsDraft['values'];
  onChange: (values: SettingsDraft['values']) => void;
}

/** Fields for settings that only some games have. */
export function GameSettingsFields({ gameSlug, values, onChange }: GameSettingsFieldsProps) {
  const settings = gameSettingsOf(gameSlug);
  if (settings.length === 0) {
    return <p className="text-center font-bold text-ink/70">این بازی تنظیمات خاصی ندارد.</p>;
  }
  // The copy keeps the other settings and replaces one key: { fallingTiles: false } becomes {
  // fallingTiles: true }.
  return settings.map((setting) => (
    <SettingField
      key={setting.key}
      setting={setting}
      value={values[setting.key]}
      onChange={(value) => onChange({ ...values, [setting.key]: value })}
    />
  ));
}

interface SettingFieldProps {
  setting: GameSetting;
  value: number | boolean | undefined;
  onChange: (value: number | boolean) => void;
}

function SettingField({ setting, value, onChange }: SettingFieldProps) {
  // Only the switch uses the id, but hooks must run in the same order on every render, so it is
  // made before the branches.
  const switchId = useId();
  switch (setting.kind) {
    // A missing value is shown as NaN, while refuseSetting gets it unconverted and returns the
    // error text.
    case 'number':
      return (
        <NumberValueField
          label={setting.label}
          min={setting.min}
          max={setting.max}
          value={Number(value)}
          error={refuseSetting(setting, value)}
          onChange={onChange}
        />
      );
    // Shows the game's own value, not the draft's. The value and the options are both turned into
    // strings so that they still match.
    case 'fixed':
      return (
        <SelectField
          label={setting.label}
          hint={<bdi>{setting.hint}</bdi>}
          dir="ltr"
          disabled
          value={String(setting.value)}
          options={setting.options.map((option) => ({ ...option, value: String(option.value) }))}
        />
      );
    // The label points to the switch by id, so a tap on the texts toggles it too. A missing value
    // counts as off.
    case 'switch':
      return (
        <label htmlFor={switchId} className="flex items-center gap-3 rounded-2xl bg-white/70 p-3">
          <span className="min-w-0 flex-1">
            <span className="block font-extrabold">{setting.label}</span>
            <span className="block text-sm leading-6 text-ink/70">{setting.hint}</span>
          </span>
          <ToggleSwitch
            id={switchId}
            checked={value === true}
            onChange={onChange}
            aria-label={setting.label}
          />
        </label>
      );
  }
}
