import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Link, useNavigate, useSearchParams } from 'react-router';
import { postPaymentsComplete } from '#core/rest/payments.ts';
import { sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';

type PaymentState = 'loading' | 'success' | 'pending' | 'failed';

interface PaymentResult {
  state: PaymentState;
  message: string;
}

const failedText = 'خرید شما ناموفق بود';

const titles: Record<PaymentState, { text: string; color: string }> = {
  success: { text: 'پرداخت موفق', color: 'text-leaf' },
  pending: { text: 'در حال بررسی', color: 'text-gold' },
  loading: { text: 'لطفا صبر کنید', color: 'text-gold' },
  failed: { text: 'پرداخت ناموفق', color: 'text-coral' },
};

async function completePayment(orderId: string): Promise<PaymentResult> {
  const { token } = sessionStore.getState();
  if (!orderId) return { state: 'failed', message: 'شناسه سفارش نامعتبر است' };
  if (!token) return { state: 'failed', message: 'برای مشاهده نتیجه پرداخت وارد شوید' };
  try {
    const { status, message } = await postPaymentsComplete(token, { orderId });
    if (status === 'paid') return { state: 'success', message: message || 'پرداخت با موفقیت انجام شد' };
    if (status === 'pending') return { state: 'pending', message: message || 'پرداخت در حال بررسی است' };
    return { state: 'failed', message: message || failedText };
  } catch (error) {
    return { state: 'failed', message: (error instanceof Error && error.message) || failedText };
  }
}

/** Return page of the web payment gateway. The server determines how the payment ended. */
export function PaymentResultPage() {
  const navigate = useNavigate();
  const cache = useQueryClient();
  const [query] = useSearchParams();
  const [{ message, state }, setResult] = useState<PaymentResult>(() =>
    query.get('status') === 'fail'
      ? { state: 'failed', message: failedText }
      : { state: 'loading', message: 'در حال بررسی پرداخت...' },
  );
  const isAsked = useRef(false);

  const showResult = useEffectEvent(async () => {
    const result = await completePayment(query.get('orderId') ?? '');
    setResult(result);
    if (result.state !== 'success') return;
    void cache.invalidateQueries({ queryKey: ['subscription', 'me'] });
    // Shows the new gems at once; if the request fails, the next refresh does.
    sessionStore
      .getState()
      .refreshCurrentUser()
      .catch(() => undefined);
  });
  useEffect(() => {
    if (isAsked.current) return;
    isAsked.current = true;
    void showResult();
  }, []);

  const title = titles[state];
  return (
    <section
      dir="rtl"
      className="mx-auto my-4 flex w-[calc(100%-2rem)] max-w-md flex-col items-center gap-4 rounded-3xl border-2 border-white/15 bg-night/80 p-6 text-center text-white shadow-lg"
    >
      <div aria-live="polite">
        <h1 className={`font-display text-3xl ${title.color}`}>{title.text}</h1>
        <p className="mt-2 leading-7">{message}</p>
      </div>
      <Button3D text="بازگشت به فروشگاه" color="blue" width="100%" onClick={() => navigate('/shop')} />
      <Link to="/games" className="p-2 font-bold text-white/85 underline underline-offset-4">
        بازگشت به بازی‌ها
      </Link>
    </section>
  );
}
