import { useEffect, useEffectEvent, useState } from 'react';
import { messageOf } from '#core/messages/messageOf.ts';
import { getAdminSmsCredit } from '#core/rest/staff/adminServer.ts';
import type { SmsCredit } from '#rules/records/staffServer.ts';
import { formatFaDate } from '#ui/text/dates.ts';
import { formatNumber } from '#ui/text/format.ts';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';

const formatSmsCredit = (credit: number) => formatNumber(Math.round(credit * 100) / 100);

/** What is left on the account with the text message provider. */
export function SmsCreditTab({ token }: { token: string }) {
  const [credit, setCredit] = useState<SmsCredit | null>(null);
  const [isLoading, setLoading] = useState(true);
  const [error, setError] = useState<string | null>(null);

  const load = async () => {
    setLoading(true);
    setError(null);
    try {
      setCredit(await getAdminSmsCredit(token));
    } catch (failure) {
      setError(messageOf(failure, 'دریافت مانده حساب پیامک ناموفق بود'));
    }
    setLoading(false);
  };
  const start = useEffectEvent(load);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another token reads the account again.
  useEffect(() => {
    void start();
  }, [token]);

  if (!credit && isLoading) return <ListNotice text="در حال دریافت مانده حساب..." />;
  if (!credit) {
    return (
      <>
        {error && <ErrorNotice text={error} />}
        <QuietButton isMain className="self-center" onClick={load}>
          تلاش مجدد
        </QuietButton>
      </>
    );
  }
  return (
    <>
      <header className="flex items-center gap-3 rounded-xl bg-white p-3">
        <div className="flex-1">
          <h2 className="font-bold">پنل پیامک</h2>
          <p className="text-xs font-bold text-ink/60">ملی پیامک</p>
        </div>
        <QuietButton disabled={isLoading} onClick={load}>
          {isLoading ? '...' : 'بروزرسانی'}
        </QuietButton>
      </header>
      {error && <ErrorNotice text={error} />}
      <section className="rounded-xl bg-white px-4 py-7 text-center">
        <h3 className="text-sm font-bold text-ink/65">مبلغ موجودی</h3>
        <p className="mt-1 text-4xl font-extrabold text-[#23701a]">
          <bdi dir="ltr">{formatNumber(Math.round(credit.balanceRials / 10))}</bdi>{' '}
          <span className="text-lg">تومان</span>
        </p>
        <p className="mt-4 font-bold">
          <bdi dir="ltr">{formatSmsCredit(credit.credit)}</bdi> مانده اعتبار
        </p>
        <p className="mt-1 text-xs font-bold text-ink/60">
          آخرین بروزرسانی: {formatFaDate(credit.fetchedAt)}
        </p>
      </section>
    </>
  );
}
