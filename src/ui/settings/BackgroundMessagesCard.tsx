/*
 * Renders a card whose single button passes the tap straight to the Android battery request. It
 * keeps no state and shows no outcome, so the card looks the same whether the exemption was
 * granted, refused or had been given before.
 */
import { requestAndroidBatteryOptimizationExemption } from '#core/notifications/companionDevice.ts';
import { Button3D } from '../buttons/Button3D.tsx';

/** Asks for an exemption from battery optimisation, without which Android stops the message service. */
export function BackgroundMessagesCard() {
  return (
    <section className="setting-card">
      <h3 className="font-extrabold">نوتیفیکیشن پیام در پس‌زمینه</h3>
      <p className="text-sm leading-6 font-bold text-ink/70">
        برای دریافت پیام حتی وقتی اپ بسته است، بهینه‌سازی باتری را برای نوارو خاموش کنید (مخصوصاً گوشی‌های
        شیائومی، هواوی و سامسونگ).
      </p>
      <Button3D
        color="blue"
        height="36px"
        width="100%"
        className="mt-2"
        text="اجازه فعالیت در پس‌زمینه"
        onClick={requestAndroidBatteryOptimizationExemption}
      />
    </section>
  );
}
