import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Link, useNavigate, useSearchParams } from 'react-router';
import { messageOf } from '#core/messages/messageOf.ts';
import { postPaymentsComplete } from '#core/rest/payments.ts';
import { sessionStore } from '#core/session/store.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AssetImage } from '#ui/pictures/AssetImage.tsx';
import { dialogMascotImages } from '#ui/pictures/pictures.ts';

type PaymentState = 'loading' | 'success' | 'pending' | 'failed';

interface PaymentResult {
  state: PaymentState;
  message: string;
}

const failedText = 'خرید شما ناموفق بود';

const [, cheering, worried, , , thinking] = dialogMascotImages;

const looks: Record<PaymentState, { title: string; color: string; mascot: string }> = {
  success: { title: 'پرداخت موفق', color: 'text-[#2c8a1f]', mascot: cheering },
  pending: { title: 'در حال بررسی', color: 'text-[#b06f00]', mascot: thinking },
  loading: { title: 'لطفا صبر کنید', color: 'text-[#b06f00]', mascot: thinking },
  failed: { title: 'پرداخت ناموفق', color: 'text-ember', mascot: worried },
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
    return { state: 'failed', message: messageOf(error, failedText) };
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

  const { color, mascot, title } = looks[state];
  return (
    <div className="grid min-h-full place-items-center px-4 pt-40 pb-6">
      <div className="relative w-full max-w-md">
        <AssetImage key={mascot} src={mascot} draggable={false} className="dialog-mascot" />
        <section
          dir="rtl"
          className="relative flex flex-col items-center gap-4 rounded-3xl border-4 border-[#1a5f9e] bg-cream p-5 pt-7 text-center text-ink shadow-[inset_0_0_0_3px_#fff,0_6px_0_rgb(13_55_101/0.55)]"
        >
          <div aria-live="polite">
            <h1 className={`font-display text-3xl ${color}`}>{title}</h1>
            <p className="mt-2 leading-7 font-bold">{message}</p>
          </div>
          <Button3D text="بازگشت به فروشگاه" color="blue" width="100%" onClick={() => navigate('/shop')} />
          <Link to="/games" className="p-2 font-bold text-[#1a5f9e] underline underline-offset-4">
            بازگشت به بازی‌ها
          </Link>
        </section>
      </div>
    </div>
  );
}
