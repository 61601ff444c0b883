/*
 * Edits the required app version, its changelog and whether the update is optional.
 * `useServerSetting` supplies the form's values and `SettingsForm` its loading, error and save
 * states. On saving, `readRelease` checks the typed values and returns either the settings to send
 * or a message to show. After a successful save, a window event tells the running page that the
 * release has changed.
 */
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminRelease, patchAdminRelease } from '#core/rest/staff/adminSettings.ts';
import { appReleaseUpdatedKey } from '#media/platform.ts';
import { releaseNoteMaxItems, releaseVersionMaxChars } from '#rules/administrativeDefaults.ts';
import { ToggleSwitch } from '#ui/buttons/ToggleSwitch.tsx';
import { TextField } from '#ui/fields/TextField.tsx';
import { StaffCard } from '../StaffCard.tsx';
import { readRelease } from './checkSettings.ts';
import { SettingsForm } from './SettingsForm.tsx';
import { useServerSetting } from './useServerSetting.ts';

/** The version that every client must have, and what is new in it. */
export function ReleaseCard() {
  // The rest object carries the loading, saving and error states on to `SettingsForm`; `isSaving`
  // also disables the inputs below.
  const { fields, change, save, ...form } = useServerSetting({
    name: 'release',
    load: getAdminRelease,
    save: patchAdminRelease,
    initial: { version: '', notes: '', isSoft: false },
    // The changelog is edited as one text with an item on each line: ['a', 'b'] becomes "a\nb",
    // and `readRelease` splits it again on saving. The two must agree on the line break as
    // separator.
    fieldsOf: ({ changelog, softUpdateEnabled, version }) => ({
      version,
      notes: changelog.join('\n'),
      isSoft: softUpdateEnabled,
    }),
    loadFailure: 'بارگذاری تنظیمات نسخه ناموفق بود',
    saveFailure: 'ذخیره تنظیمات نسخه ناموفق بود',
  });
  // The callback runs only after the server has accepted the settings. A refusal from
  // `readRelease` or a failed request shows an error in the form, with neither toast nor event.
  const saveRelease = () =>
    save(readRelease(fields.version, fields.notes, fields.isSoft), () => {
      showToast('نسخه و آخرین تغییرات ذخیره شد', 'success');
      // Dispatched after the save, so listeners that fetch the release again find the new one. A
      // window event reaches listeners in this window only, not in other tabs or devices.
      window.dispatchEvent(new Event(appReleaseUpdatedKey));
    });

  return (
    <StaffCard
      title="نسخه فعلی و آخرین تغییرات"
      note="نسخه در دیتابیس با نسخه بیلد اپ مقایسه می‌شود؛ اگر فرق داشته باشد دیالوگ بروزرسانی نمایش داده می‌شود"
      frame={fields.isSoft ? 'violet' : 'plain'}
    >
      <SettingsForm {...form} onSave={saveRelease}>
        <TextField
          size="sm"
          dir="ltr"
          fieldClassName="text-left"
          label="نسخه فعلی"
          hint="مثال: 1.9.0 — باید دقیقاً با نسخه بیلد اپ برابر باشد"
          maxLength={releaseVersionMaxChars}
          autoComplete="off"
          spellCheck={false}
          disabled={form.isSaving}
          value={fields.version}
          onChange={(event) => change({ version: event.target.value })}
        />
        <TextField
          multiline
          rows={6}
          fieldClassName="min-h-0"
          size="sm"
          label="متن آخرین تغییرات"
          hint={`هر خط یک مورد است · حداکثر ${releaseNoteMaxItems} مورد · کاربرانی که این نسخه را ندیده‌اند دیالوگ تغییرات را می‌بینند`}
          disabled={form.isSaving}
          value={fields.notes}
          onChange={(event) => change({ notes: event.target.value })}
        />
        <div className="flex items-start justify-between gap-3 rounded-xl bg-ink/5 p-3">
          <p>
            <span className="block text-sm font-extrabold">بروزرسانی اختیاری</span>
            <span className="mt-0.5 block text-xs leading-5 text-ink/70">
              اگر روشن باشد، دیالوگ بروزرسانی نشان داده می‌شود ولی کاربر می‌تواند ببندد و وارد برنامه شود. اگر
              خاموش باشد ورود قفل می‌ماند تا بروزرسانی کنند.
            </span>
          </p>
          <ToggleSwitch
            aria-label="بروزرسانی اختیاری"
            checked={fields.isSoft}
            onChange={(isSoft) => change({ isSoft })}
            disabled={form.isSaving}
          />
        </div>
      </SettingsForm>
    </StaffCard>
  );
}
