import { getAdminAnnouncement, patchAdminAnnouncement } from '#core/rest/staff/adminSettings.ts';
import { readAnnouncement } from './checkSettings.ts';
import { SwitchedMessageCard } from './SwitchedMessageCard.tsx';

/** A message that every user sees once. */
export const AnnouncementCard = () => (
  <SwitchedMessageCard
    title="اطلاع‌رسانی کاربران"
    note="با فعال‌سازی، هر کاربری که این پیام را قبلاً ندیده باشد هنگام ورود دیالوگ را می‌بیند"
    name="اطلاع‌رسانی"
    settingsName="اطلاع‌رسانی"
    messageLabel="متن پیام"
    messageHint="فقط آخرین پیام در دستگاه کاربر ذخیره می‌شود؛ با تغییر متن، دوباره نمایش داده می‌شود"
    frameWhenOn="sky"
    load={getAdminAnnouncement}
    save={patchAdminAnnouncement}
    read={readAnnouncement}
  />
);
