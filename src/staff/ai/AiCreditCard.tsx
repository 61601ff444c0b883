/*
 * Shows the credit of the AI account and a button that loads it again. The caller owns the state
 * and passes it in; the error, the first loading, the missing key and the figures are drawn under
 * separate conditions. So figures already there stay visible during a reload, and an error can
 * stand above them.
 */
import type { ReactNode } from 'react';
import type { AiCredit } from '#rules/records/staffContent.ts';
import { faNumberFormat } from '#ui/text/format.ts';
import { QuietButton } from '../lists/QuietButton.tsx';
import type { AiCreditState } from './useAiCredit.ts';

/**
 * Rounds to four decimals at most: 1.23456 becomes 1.2346, while 2 stays 2.
 */
const dollars = new Intl.NumberFormat('en-US', { maximumFractionDigits: 4 });

/**
 * Rounds first, so 1999.6 is formatted as 2000.
 */
const formatWholeNumberFa = (value: number) => faNumberFormat.format(Math.round(value));

/**
 * Takes the first detail that is there: a positive dollar balance, then a positive exchange rate,
 * then the tier. A missing number defaults to 0 and is skipped like a real 0, so an account with
 * only the rate 50000.4 shows 50000.
 */
function describeAccount({ accountTier, exchangeRate = 0, remainingUsd = 0 }: AiCredit): ReactNode {
  if (remainingUsd > 0) return <bdi dir="ltr">{dollars.format(remainingUsd)} USD</bdi>;
  if (exchangeRate > 0) return `نرخ: ${formatWholeNumberFa(exchangeRate)} تومان / دلار`;
  return `سطح حساب: ${accountTier ?? ''}`;
}

export function AiCreditCard({ state }: { state: AiCreditState }) {
  const { credit, error, isBlocked, isLoading } = state;
  return (
    <section className="rounded-xl bg-white p-3">
      <div className="flex items-center justify-between gap-3">
        <div>
          <h3 className="font-extrabold">اعتبار حساب AvalAI</h3>
          <p className="text-xs leading-5 font-bold text-ink/70">
            موجودی باقی‌مانده از API رسمی AvalAI (به تومان)
          </p>
        </div>
        <QuietButton disabled={isLoading || isBlocked} onClick={() => state.load()}>
          {isLoading ? '...' : 'بروزرسانی'}
        </QuietButton>
      </div>
      {error && (
        <p role="alert" className="mt-2 text-sm font-bold text-[#a3152f]">
          {error}
        </p>
      )}
      {isLoading && !credit && <p className="mt-2 text-sm font-bold text-ink/70">در حال دریافت اعتبار...</p>}
      {credit && !credit.configured && (
        <p className="mt-2 rounded-lg bg-[#fff4d6] px-3 py-2 text-sm font-bold text-[#7a4b00]">
          کلید API تنظیم نشده است. آن را در فرم پایین وارد و ذخیره کن.
        </p>
      )}
      {credit?.configured && (
        <dl className="mt-3 grid grid-cols-2 gap-2">
          <Figure name="باقی‌مانده">{formatWholeNumberFa(credit.remainingTomans ?? 0)} تومان</Figure>
          <Figure name="جزئیات">
            {describeAccount(credit)}
            {(credit.limitTomans ?? 0) > 0 && (
              <span className="block">سقف: {formatWholeNumberFa(credit.limitTomans ?? 0)} تومان</span>
            )}
          </Figure>
        </dl>
      )}
    </section>
  );
}

/**
 * Has to stand inside a dl, where HTML allows a div around each pair of dt and dd.
 */
function Figure({ name, children }: { name: string; children: ReactNode }) {
  return (
    <div className="rounded-lg bg-[#eef3fa] px-3 py-2">
      <dt className="text-xs font-bold text-ink/70">{name}</dt>
      <dd className="font-extrabold">{children}</dd>
    </div>
  );
}
