/*
 * Draws a card with an on/off switch and a message, for settings that share this shape. The caller
 * supplies the texts, the requests and the check, so the card itself knows no limits or rules for
 * the message. `useServerSetting` merges the server's value with what was typed; saving passes
 * both fields through `read` and sends the result. The switch only changes the draft, and nothing
 * reaches the server before the save button is pressed.
 */
import { showToast } from '#core/messages/toastStore.ts';
import type { SwitchedMessage } from '#rules/records/account.ts';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { StaffCard } from '../StaffCard.tsx';
import { SettingsForm } from './SettingsForm.tsx';
import { useServerSetting } from './useServerSetting.ts';

/**
 * `load` and `save` get the session token as their first argument. A string returned by `read` is
 * shown as the error and nothing is sent.
 */
interface SwitchedMessageCardProps {
  title: string;
  note: string;
  /** What is said to be on or off after saving. */
  name: string;
  /** What failures call it. */
  settingsName: string;
  messageLabel: string;
  messageHint: string;
  /** Fills the field while the server has no message. */
  defaultMessage?: string;
  frameWhenOn: 'sky' | 'amber';
  load: (token: string) => Promise<SwitchedMessage>;
  save: (token: string, value: SwitchedMessage) => Promise<SwitchedMessage>;
  /** The value to save, or what is wrong with it. */
  read: (isOn: boolean, message: string) => SwitchedMessage | string;
}

/** A message to users, and the switch that shows it to them. */
export function SwitchedMessageCard({ title, name, defaultMessage = '', ...card }: SwitchedMessageCardProps) {
  // The title doubles as the key of the cached setting, so two cards of this kind need different
  // titles.
  const { fields, change, save, ...form } = useServerSetting({
    name: title,
    load: card.load,
    save: card.save,
    initial: { isOn: false, message: defaultMessage },
    // `||` rather than `??`, because the server's message may be an empty string, which must also
    // give way to the default.
    fieldsOf: (saved) => ({ isOn: saved.enabled, message: saved.message || defaultMessage }),
    loadFailure: `بارگذاری تنظیمات ${card.settingsName} ناموفق بود`,
    saveFailure: `ذخیره تنظیمات ${card.settingsName} ناموفق بود`,
  });
  // The toast goes by the `enabled` in the server's answer, not by the position of the switch.
  const saveMessage = () =>
    save(card.read(fields.isOn, fields.message), ({ enabled }) =>
      showToast(`${name} ${enabled ? 'فعال' : 'غیرفعال'} شد`, 'success'),
    );

  // The switch sits in the card's header, outside `SettingsForm`, so it stays visible during
  // loading and has to be disabled then too. The message field needs only `isSaving`, as the form
  // hides it while loading.
  return (
    <StaffCard
      title={title}
      note={card.note}
      frame={fields.isOn ? card.frameWhenOn : 'plain'}
      action={
        <ToggleSwitch
          aria-label={title}
          checked={fields.isOn}
          onChange={(isOn) => change({ isOn })}
          disabled={form.isLoading || form.isSaving}
        />
      }
    >
      <SettingsForm {...form} onSave={saveMessage}>
        <TextField
          multiline
          rows={3}
          fieldClassName="min-h-0"
          size="sm"
          label={card.messageLabel}
          hint={card.messageHint}
          disabled={form.isSaving}
          value={fields.message}
          onChange={(event) => change({ message: event.target.value })}
        />
      </SettingsForm>
    </StaffCard>
  );
}
