/*
 * Texts of the update dialogs; for forced updates they name the store that the app came from.
 */
import { getAppSource } from '#core/paymentChannel.ts';

export const softUpdateMessage =
  'نسخهٔ جدید آمده و هنوز در مایکت و کافه‌بازار منتشر نشده است. می‌توانید همین حالا نسخهٔ جدید را از سایت نوارو دریافت کنید.';

/**
 * The keys match the props of ForcedUpdate, into which the result is spread. Any other source gets
 * the neutral text.
 */
export function forcedUpdateTexts(): { message: string; button: string } {
  const source = getAppSource();
  if (source === 'bazaar') {
    return {
      message: 'نسخه فعلی منقضی شده است. لطفاً برنامه را از کافه‌بازار به‌روزرسانی کنید.',
      button: 'باز کردن بازار',
    };
  }
  if (source === 'myket') {
    return {
      message: 'نسخه فعلی منقضی شده است. لطفاً برنامه را از مایکت به‌روزرسانی کنید.',
      button: 'باز کردن مایکت',
    };
  }
  return { message: 'نسخه فعلی منقضی شده لطفا برنامه را بروز رسانی کنید', button: 'بروزرسانی' };
}
