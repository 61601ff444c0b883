/*
 * Lets staff read and change the number of free games a day. `useServerSetting` loads the number
 * and holds the typed text, `readDailyLimit` turns that text into a number, and the hook's `save`
 * sends it. If loading ends without a value, the save button gives way to a retry button that
 * calls `reload`.
 */
import { showToast } from '#core/messages/toastStore.ts';
import { getAdminGameLimits, patchAdminGameLimits } from '#core/rest/staff/adminContent.ts';
import { freeDailyGameLimitMax } from '#rules/administrativeDefaults.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { NumberField } from '../../lists/NumberField.tsx';
import { CardError, StaffCard } from '../StaffCard.tsx';
import { readDailyLimit } from './dailyLimitDraft.ts';
import { useServerSetting } from './useServerSetting.ts';

/** How many games a day are free without a subscription. It can be saved only after the current number is known. */
export function DailyGameLimitCard() {
  const { saved, fields, change, isLoading, isSaving, error, save, reload } = useServerSetting({
    name: 'game-limits',
    load: getAdminGameLimits,
    save: patchAdminGameLimits,
    initial: { limit: '10' },
    // The field holds text, so unfinished or invalid input can stand in it until saving, when it
    // is parsed.
    fieldsOf: ({ freeDailyGameLimit }) => ({ limit: String(freeDailyGameLimit) }),
    loadFailure: 'دریافت تنظیمات ناموفق بود',
    saveFailure: 'ذخیره تنظیمات ناموفق بود',
  });
  // Without `saved` the field shows the initial "10", which did not come from the server. The lock
  // keeps that number from being saved over the real one.
  const isLocked = isLoading || isSaving || !saved;
  // `save` shows a string as an error and sends anything else. `??` replaces only null, so a typed
  // "0" goes out as the valid limit 0.
  const saveLimit = () =>
    save(readDailyLimit(fields.limit) ?? 'عدد صحیح بین ۰ تا ۱۰۰٬۰۰۰ وارد کنید', () =>
      showToast('سقف روزانه بازی ذخیره شد', 'success'),
    );
  const saveText = () => {
    if (isLoading) return 'در حال دریافت...';
    return isSaving ? 'در حال ذخیره...' : 'ذخیره';
  };

  return (
    <StaffCard
      title="سقف روزانه بازی رایگان"
      note="مجموع بازی‌های کاربران بدون اشتراک فعال در هر روز؛ شروع هر بازی یک بار حساب می‌شود. سهمیه ساعت ۰۰:۰۰ به وقت تهران تازه می‌شود. کاربران دارای اشتراک محدودیت ندارند."
    >
      <NumberField
        min={0}
        max={freeDailyGameLimitMax}
        label="تعداد بازی در روز"
        hint="مقدار پیش‌فرض: ۱۰. مقدار صفر، بازی رایگان را متوقف می‌کند."
        disabled={isLocked}
        value={fields.limit}
        onChange={(limit) => change({ limit })}
      />
      <CardError text={error} />
      {!saved && !isLoading ? (
        <Button3D text="تلاش دوباره" height="38px" onClick={reload} />
      ) : (
        <Button3D text={saveText()} color="green" height="38px" disabled={isLocked} onClick={saveLimit} />
      )}
    </StaffCard>
  );
}
