/*
 * Puts together the general tab according to where the app runs. The native shell gets the battery
 * card and everything else the web push card, so the two are never shown together; the website
 * link is left out on a development host. The two coming-soon rows are fixed as checked, while the
 * notifications switch below them reacts to input.
 */
import { openWebsite } from '#core/wrapper/openPages.ts';
import { isDevHost, isNativeShell } from '#media/platform.ts';
import { playClickSound } from '../buttons/clickSound.ts';
import { Chevron } from '../pictures/Chevron.tsx';
import { BackgroundMessagesCard } from './BackgroundMessagesCard.tsx';
import { ComingSoonSettingRow } from './ComingSoonSettingRow.tsx';
import { NotificationsSwitch } from './NotificationsSwitch.tsx';
import { WebPushCard } from './WebPushCard.tsx';

export function GeneralSettings() {
  return (
    <>
      {isNativeShell() ? <BackgroundMessagesCard /> : <WebPushCard />}
      {!isDevHost() && <WebsiteRow />}
      <div className="border-t-2 border-[#e5d3ae] pt-2">
        <ComingSoonSettingRow label="نمایش وضعیت آنلاین بودن" checked />
        <ComingSoonSettingRow label="دریافت درخواست دوستی" checked />
        <NotificationsSwitch label="نمایش نوتیفیکیشن نوارو" />
      </div>
    </>
  );
}

/**
 * The whole row is one button, so a tap on either line of text or on the chevron opens the
 * website.
 */
function WebsiteRow() {
  return (
    <button
      type="button"
      className="press setting-card flex w-full items-center text-start"
      onClick={() => {
        playClickSound();
        openWebsite();
      }}
    >
      <span className="flex-1">
        <span className="block font-extrabold">وب‌سایت نوارو</span>
        <span className="block text-sm font-bold text-ink/70">دانلود نسخه iOS و اندروید</span>
      </span>
      <Chevron className="size-5 shrink-0 text-ink/50" />
    </button>
  );
}
