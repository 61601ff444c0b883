/*
 * Lets a signed-in user turn on web push and shows how the attempt went. Rendering first decides
 * between an installation hint, nothing at all and the card. A tap then moves the state to
 * 'pending' and on to 'subscribed', 'denied' or 'failed'. The button disappears after the first
 * two and stays after a failure, so the user can try again.
 */
import { useState } from 'react';
import { requestWebPushPermissionAndSubscribe } from '#core/notifications/webPush.ts';
import { useIsSignedIn } from '#core/session/sessionHooks.ts';
import { readSessionToken } from '#core/session/store.ts';
import { settingsStore } from '#core/settings/store.ts';
import { isWebPushSupported, needsIosInstallForPush } from '#core/wrapper/pushSignOut.ts';
import { Button3D } from '../buttons/Button3D.tsx';

type PushState = 'idle' | 'pending' | 'subscribed' | 'denied' | 'failed';

/** Turns on web push; browsers ask for permission only after a tap. */
export function WebPushCard() {
  const isSignedIn = useIsSignedIn();
  // Read once, when the card mounts. A browser without the Notification API starts as 'idle', and
  // so does one where permission has already been granted.
  const [state, setState] = useState<PushState>(() =>
    globalThis.Notification?.permission === 'denied' ? 'denied' : 'idle',
  );
  // Tested before support, because Safari on iOS offers web push only to apps on the Home Screen:
  // the next check could hide the very hint that explains this. The early returns come after the
  // hooks, which must run in the same order on every render.
  if (needsIosInstallForPush()) {
    return (
      <section className="setting-card">
        <h3 className="font-extrabold">نوتیفیکیشن پیام‌ها</h3>
        <p className="text-sm leading-6 font-bold text-ink/70">
          برای دریافت نوتیفیکیشن در آیفون، ابتدا نوارو را از منوی اشتراک‌گذاری Safari با گزینه «Add to Home
          Screen» نصب کنید و سپس از داخل برنامه نوتیفیکیشن را فعال کنید.
        </p>
      </section>
    );
  }
  if (!isSignedIn || !isWebPushSupported()) return null;

  // The token is read at the moment of the tap, not when the card was rendered.
  const subscribe = async () => {
    setState('pending');
    // A rejection becomes an ordinary 'failed' result, so the card cannot remain stuck in
    // 'pending' after an error.
    const result = await requestWebPushPermissionAndSubscribe(readSessionToken()).catch(() => 'failed');
    // The switch of all notifications may have been off.
    if (result === 'subscribed') settingsStore.getState().setNotificationsEnabled(true);
    // Any result other than the two known ones is shown as a failure.
    setState(result === 'subscribed' || result === 'denied' ? result : 'failed');
  };
  return (
    <section className="setting-card">
      <h3 className="font-extrabold">نوتیفیکیشن پیام‌ها</h3>
      <p className="text-sm leading-6 font-bold text-ink/70">دریافت پیام دوستان حتی وقتی نوارو بسته است.</p>
      {state === 'subscribed' && <p className="mt-2 font-bold text-green-700">نوتیفیکیشن فعال شد ✓</p>}
      {state === 'denied' && (
        <p className="mt-2 text-sm font-bold text-ember">
          دسترسی نوتیفیکیشن رد شده است. از تنظیمات مرورگر/دستگاه، اجازه‌ی نوتیفیکیشن نوارو را فعال کنید.
        </p>
      )}
      {state !== 'subscribed' && state !== 'denied' && (
        <Button3D
          color="blue"
          height="36px"
          width="100%"
          className="mt-2"
          text={state === 'pending' ? 'در حال فعال‌سازی…' : 'فعال‌سازی نوتیفیکیشن'}
          disabled={state === 'pending'}
          onClick={() => void subscribe()}
        />
      )}
      {state === 'failed' && (
        <p role="alert" className="mt-2 text-sm font-bold text-ember">
          فعال‌سازی ناموفق بود؛ دوباره تلاش کنید.
        </p>
      )}
    </section>
  );
}
