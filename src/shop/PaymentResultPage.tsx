/*
 * Asks the server how an order's payment ended and shows the answer with a matching title, colour
 * and avatar. The request starts once when the page mounts, and its promise is kept so that a
 * toast can still report the result after the page is left for a match. After a success the
 * subscription query and the current user are refreshed.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Link, useNavigate, useSearchParams } from 'react-router';
import { messageOf } from '#core/messages/messageOf.ts';
import { showToast, type ToastType } from '#core/messages/toastStore.ts';
import { postPaymentsComplete } from '#core/rest/payments.ts';
import { sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { DialogPanel } from '#ui/dialogs/DialogPanel.tsx';

type PaymentState = 'loading' | 'success' | 'pending' | 'failed';

interface PaymentResult {
  state: PaymentState;
  message: string;
}

const failedText = 'خرید شما ناموفق بود';

interface Look {
  title: string;
  color: string;
  avatarType: number;
  toast: ToastType;
}

/**
 * The toast type is used only for a result of `completePayment`, which is never `loading`; the
 * record still requires an entry for it.
 */
const looks: Record<PaymentState, Look> = {
  success: { title: 'پرداخت موفق', color: 'bg-[#2c8a1f]', avatarType: 2, toast: 'success' },
  pending: { title: 'در حال بررسی', color: 'bg-[#c77d00]', avatarType: 6, toast: 'info' },
  loading: { title: 'لطفا صبر کنید', color: 'bg-[#c77d00]', avatarType: 6, toast: 'info' },
  failed: { title: 'پرداخت ناموفق', color: 'bg-ember', avatarType: 3, toast: 'error' },
};

/**
 * Failures of the request become a `failed` result instead of a rejection, so callers can wait for
 * the answer without a catch of their own. The server's message comes before the texts given here.
 */
async function completePayment(orderId: string): Promise<PaymentResult> {
  const { token } = sessionStore.getState();
  if (!orderId) return { state: 'failed', message: 'شناسه سفارش نامعتبر است' };
  if (!token) return { state: 'failed', message: 'برای مشاهده نتیجه پرداخت وارد شوید' };
  try {
    const { status, message } = await postPaymentsComplete(token, { orderId });
    if (status === 'paid') return { state: 'success', message: message || 'پرداخت با موفقیت انجام شد' };
    if (status === 'pending') return { state: 'pending', message: message || 'پرداخت در حال بررسی است' };
    // Any status other than `paid` and `pending` counts as failed.
    return { state: 'failed', message: message || failedText };
  } catch (error) {
    return { state: 'failed', message: messageOf(error, failedText) };
  }
}

/** Return page of the web payment gateway. The server determines how the payment ended. */
export function PaymentResultPage() {
  const navigate = useNavigate();
  const cache = useQueryClient();
  const [query] = useSearchParams();
  // A `status=fail` in the address only sets what is shown first. The server is asked all the
  // same, and its answer replaces this text.
  const [{ message, state }, setResult] = useState<PaymentResult>(() =>
    query.get('status') === 'fail'
      ? { state: 'failed', message: failedText }
      : { state: 'loading', message: 'در حال بررسی پرداخت...' },
  );
  // Holds the promise and not the result, because the page may be left before the answer has
  // arrived.
  const asked = useRef<Promise<PaymentResult>>(null);

  const showResult = useEffectEvent(async () => {
    const result = await completePayment(query.get('orderId') ?? '');
    setResult(result);
    // Nothing was bought in the other states, so there is nothing to refresh.
    if (result.state !== 'success') return result;
    void cache.invalidateQueries({ queryKey: ['subscription', 'me'] });
    // Shows the new gems at once; if the request fails, the next refresh does.
    sessionStore
      .getState()
      .refreshCurrentUser()
      .catch(() => undefined);
    return result;
  });
  useEffect(() => {
    // React's strict mode runs effects twice in development; `??=` keeps the second run from
    // sending another request.
    asked.current ??= showResult();
    const { current: answer } = asked;
    return () => {
      // Who has paid during a match is led back to it at once, and reads the result there.
      if (!location.pathname.endsWith('/game')) return;
      // When the answer is already there, the toast appears at once, otherwise as soon as it
      // arrives.
      void answer.then(({ message, state }) => showToast(message, looks[state].toast));
    };
  }, []);

  const { avatarType, color, title } = looks[state];
  return (
    <div dir="rtl" className="grid min-h-full place-items-center px-4 py-6">
      <DialogPanel
        avatarType={avatarType}
        className="is-on-page"
        heading={
          <h1
            aria-live="polite"
            className={`dialog-title rounded-full border-2 border-[#0d3765] px-5 leading-8! shadow-[inset_0_2px_0_rgb(255_255_255/0.45),inset_0_-3px_0_rgb(0_0_0/0.2)] ${color}`}
          >
            {title}
          </h1>
        }
      >
        <div className="flex flex-col items-center gap-4 text-center">
          <p aria-live="polite" className="pt-2 leading-7 font-bold">
            {message}
          </p>
          <Button3D text="بازگشت به فروشگاه" color="blue" width="100%" onClick={() => navigate('/shop')} />
          <Link to="/games" className="p-2.5 font-bold text-[#1a5f9e] underline underline-offset-4">
            بازگشت به بازی‌ها
          </Link>
        </div>
      </DialogPanel>
    </div>
  );
}
