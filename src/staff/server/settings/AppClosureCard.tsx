/*
 * Edits the temporary closing of the app: a switch and the message shown to those kept out. The
 * flow is load, edit locally, then save both fields at once, with `useServerSetting` holding the
 * busy flags and the error. The amber frame follows the local switch, so it can appear before
 * anything is saved.
 */
import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminLockdown, patchAdminLockdown } from '#core/rest/staff/adminServer.ts';
import { maintenanceMessage } from '#runtime/rules/administrativeDefaults.ts';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { StaffCard } from '../StaffCard.tsx';
import { readClosure } from './checkSettings.ts';
import { SettingsForm } from './SettingsForm.tsx';
import { useServerSetting } from './useServerSetting.ts';

/** Closes the app for everyone but staff. */
export function AppClosureCard({ token }: { token: string }) {
  const [isOn, setOn] = useState(false);
  // The default text fills the field until the server's answer arrives, and stays if loading
  // fails.
  const [message, setMessage] = useState(maintenanceMessage);
  const { isBusy, save, ...form } = useServerSetting({
    token,
    load: getAdminLockdown,
    save: patchAdminLockdown,
    show(saved) {
      setOn(saved.enabled);
      // `||` rather than `??`, because an empty saved message must also bring back the default
      // text.
      setMessage(saved.message || maintenanceMessage);
    },
    loadFailure: 'بارگذاری تنظیمات بستن موقت ناموفق بود',
    saveFailure: 'ذخیره تنظیمات بستن موقت ناموفق بود',
  });
  // If `readClosure` returns a text, it becomes the form's error and nothing is sent. The callback
  // runs only after a successful save, so a failure raises no success toast.
  const saveAppClosure = () =>
    save(readClosure(isOn, message), ({ enabled }) =>
      showToast(enabled ? 'بستن موقت برنامه فعال شد' : 'بستن موقت برنامه غیرفعال شد', 'success'),
    );

  return (
    <StaffCard
      title="بستن موقت برنامه"
      note="با فعال‌سازی، فقط ادمین و ناظر می‌توانند وارد برنامه شوند؛ بقیه فقط همین پیام را می‌بینند"
      frame={isOn ? 'amber' : 'plain'}
      action={
        <ToggleSwitch aria-label="بستن موقت برنامه" checked={isOn} onChange={setOn} disabled={isBusy} />
      }
    >
      <SettingsForm {...form} onSave={saveAppClosure}>
        <TextField
          multiline
          rows={3}
          fieldClassName="min-h-0"
          size="sm"
          label="پیام نمایش‌داده‌شده به کاربران"
          hint="مثال: در حال بروزرسانی نسخه جدید هستم تا ۲۱:۳۷ ممکنه طول بکشه..."
          disabled={form.isSaving}
          value={message}
          onChange={(event) => setMessage(event.target.value)}
        />
      </SettingsForm>
    </StaffCard>
  );
}
