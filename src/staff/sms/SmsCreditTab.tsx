/*
 * Shows the text message account's balance, its remaining credit and the time they were fetched.
 * `useStaffData` supplies the data, the loading flag, the error and the reload function. Without
 * data the tab shows either a waiting notice or a retry button; once data exists, a reload leaves
 * the figures in place and puts any error above them.
 */
import { getAdminSmsCredit } from '#core/rest/staff/adminServer.ts';
import { formatFaDate } from '#ui/text/dates.ts';
import { formatNumber } from '#ui/text/format.ts';
import { ErrorNotice, ListNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { useStaffData } from '../lists/useStaffData.ts';

/**
 * Rounds to two decimals before formatting: 12.346 becomes 1235 hundredths, then 12.35.
 */
const formatSmsCredit = (credit: number) => formatNumber(Math.round(credit * 100) / 100);

/** What is left on the account with the text message provider. */
export function SmsCreditTab() {
  const {
    data: credit,
    isLoading,
    error,
    reload,
  } = useStaffData({
    queryKey: ['admin-sms-credit'],
    load: getAdminSmsCredit,
    fallbackError: 'دریافت مانده حساب پیامک ناموفق بود',
  });

  if (!credit && isLoading) return <ListNotice text="در حال دریافت مانده حساب..." />;
  // Tests the whole record, not the amount, so a balance of zero still reaches the view below.
  if (!credit) {
    return (
      <>
        {error && <ErrorNotice text={error} />}
        <QuietButton isMain className="self-center" onClick={reload}>
          تلاش مجدد
        </QuietButton>
      </>
    );
  }
  // The balance arrives in rials and is shown in tomans, ten rials to one: 1,254,996 rials appear
  // as 125,500. Each `bdi` keeps its number left to right inside the Persian text.
  return (
    <>
      <header className="flex items-center gap-3 rounded-xl bg-white p-3">
        <div className="flex-1">
          <h2 className="font-bold">پنل پیامک</h2>
          <p className="text-xs font-bold text-ink/70">ملی پیامک</p>
        </div>
        <QuietButton disabled={isLoading} onClick={reload}>
          {isLoading ? '...' : 'بروزرسانی'}
        </QuietButton>
      </header>
      {error && <ErrorNotice text={error} />}
      <section className="rounded-xl bg-white px-4 py-7 text-center">
        <h3 className="text-sm font-bold text-ink/70">مبلغ موجودی</h3>
        <p className="mt-1 text-4xl font-extrabold text-[#23701a]">
          <bdi dir="ltr">{formatNumber(Math.round(credit.balanceRials / 10))}</bdi>{' '}
          <span className="text-lg">تومان</span>
        </p>
        <p className="mt-4 font-bold">
          <bdi dir="ltr">{formatSmsCredit(credit.credit)}</bdi> مانده اعتبار
        </p>
        <p className="mt-1 text-xs font-bold text-ink/70">
          آخرین بروزرسانی: {formatFaDate(credit.fetchedAt)}
        </p>
      </section>
    </>
  );
}
