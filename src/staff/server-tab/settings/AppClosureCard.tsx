import { getAdminLockdown, patchAdminLockdown } from '#core/rest/staff/adminSettings.ts';
import { maintenanceMessage } from '#rules/administrativeDefaults.ts';
import { readClosure } from './checkSettings.ts';
import { SwitchedMessageCard } from './SwitchedMessageCard.tsx';

/** Closes the app for everyone but staff. */
export const AppClosureCard = () => (
  <SwitchedMessageCard
    title="بستن موقت برنامه"
    note="با فعال‌سازی، فقط ادمین و ناظر می‌توانند وارد برنامه شوند؛ بقیه فقط همین پیام را می‌بینند"
    name="بستن موقت برنامه"
    settingsName="بستن موقت"
    messageLabel="پیام نمایش‌داده‌شده به کاربران"
    messageHint="مثال: در حال بروزرسانی نسخه جدید هستم تا ۲۱:۳۷ ممکنه طول بکشه..."
    defaultMessage={maintenanceMessage}
    frameWhenOn="amber"
    load={getAdminLockdown}
    save={patchAdminLockdown}
    read={readClosure}
  />
);
