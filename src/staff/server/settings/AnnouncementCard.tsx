/*
 * Lets staff edit the announcement, its switch and its text, and save both together. The fields
 * live here as local state, while `useServerSetting` does the loading and saving and reports
 * progress and errors, most of which pass straight on to the form. Flipping the switch or typing
 * sends nothing until the form is saved.
 */
import { useState } from 'react';
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminAnnouncement, patchAdminAnnouncement } from '#core/rest/staff/adminServer.ts';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { StaffCard } from '../StaffCard.tsx';
import { readAnnouncement } from './checkSettings.ts';
import { SettingsForm } from './SettingsForm.tsx';
import { useServerSetting } from './useServerSetting.ts';

/** A message that every user sees once. */
export function AnnouncementCard({ token }: { token: string }) {
  const [isOn, setOn] = useState(false);
  const [message, setMessage] = useState('');
  const { isBusy, save, ...form } = useServerSetting({
    token,
    load: getAdminAnnouncement,
    save: patchAdminAnnouncement,
    // Runs after loading and again after a successful save, so the fields end up with what the
    // server holds, even if it differs from what was sent.
    show(saved) {
      setOn(saved.enabled);
      setMessage(saved.message);
    },
    loadFailure: 'بارگذاری تنظیمات اطلاع‌رسانی ناموفق بود',
    saveFailure: 'ذخیره تنظیمات اطلاع‌رسانی ناموفق بود',
  });
  // `readAnnouncement` may give a text in place of a value; `save` then shows it as the error and
  // sends no request. The toast follows the server's answer, not the switch.
  const saveAnnouncement = () =>
    save(readAnnouncement(isOn, message), ({ enabled }) =>
      showToast(enabled ? 'اطلاع‌رسانی فعال شد' : 'اطلاع‌رسانی غیرفعال شد', 'success'),
    );

  return (
    <StaffCard
      title="اطلاع‌رسانی کاربران"
      note="با فعال‌سازی، هر کاربری که این پیام را قبلاً ندیده باشد هنگام ورود دیالوگ را می‌بیند"
      frame={isOn ? 'sky' : 'plain'}
      action={
        <ToggleSwitch aria-label="اطلاع‌رسانی کاربران" checked={isOn} onChange={setOn} disabled={isBusy} />
      }
    >
      <SettingsForm {...form} onSave={saveAnnouncement}>
        <TextField
          multiline
          rows={3}
          fieldClassName="min-h-0"
          size="sm"
          label="متن پیام"
          hint="فقط آخرین پیام در دستگاه کاربر ذخیره می‌شود؛ با تغییر متن، دوباره نمایش داده می‌شود"
          disabled={form.isSaving}
          value={message}
          onChange={(event) => setMessage(event.target.value)}
        />
      </SettingsForm>
    </StaffCard>
  );
}
