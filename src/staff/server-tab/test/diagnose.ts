/*
 * Compares the summaries of the three measured ways and picks one sentence for staff. Each way is
 * first judged slow or dead, then the cases are tried from top to bottom and the first match wins.
 * Mixtures that fit no case get a neutral text pointing to the figures.
 */
import type { ProbeSummary } from './samples.ts';

const slowApiMs = 1500;
const slowDownloadMs = 2000;

/**
 * Dead means tried without a single success. A series with no samples is not dead, merely unknown.
 */
const isDead = ({ count, success }: ProbeSummary) => count > 0 && success === 0;

/** Says in one sentence which way is slow. */
export function diagnoseServerTest(
  api: ProbeSummary,
  browserDownload: ProbeSummary,
  serverDownload: ProbeSummary,
): string {
  // The API is judged by its p90, so occasional slow answers count, while downloads go by their
  // median. Timeouts alone make it slow only if nothing succeeded.
  const isApiSlow = (api.p90 ?? 0) > slowApiMs || (api.timeout > 0 && api.success === 0);
  const isBrowserSlow = (browserDownload.p50 ?? 0) > slowDownloadMs;
  const isServerSlow = (serverDownload.p50 ?? 0) > slowDownloadMs;
  const isBrowserDead = isDead(browserDownload);
  const isServerDead = isDead(serverDownload);

  // Has to come first: empty series are neither slow nor dead and would otherwise be reported as
  // fast and stable.
  if (api.count + browserDownload.count + serverDownload.count === 0) return 'هنوز نمونه‌ای ثبت نشده است.';
  if (!isApiSlow && isBrowserSlow && !isServerSlow) {
    return 'سرور ابری از مرورگر شما سریع است و از خود VPS هم هاست دانلود مشکلی ندارد. کُندی از مسیر اینترنت شما تا هاست دانلود است (مسیریابی / فیلترینگ / خود هاست برای کاربران ایران).';
  }
  if (!isApiSlow && (isBrowserSlow || isBrowserDead) && (isServerSlow || isServerDead)) {
    return 'سرور ابری سالم است، ولی هاست دانلود هم از مرورگر شما و هم از VPS کُند یا قطع است. مشکل از خود هاست دانلود (یا شبکهٔ آن) است، نه از کد کلاینت.';
  }
  if (isApiSlow && !isBrowserSlow && !isBrowserDead) {
    return 'هاست دانلود از مرورگر نسبتاً خوب است، ولی مسیر تا سرور ابری کُند شده. دیالوگ «شما آفلاین هستید» می‌تواند از همین تأخیر یا شلوغی اتصال‌های مرورگر باشد.';
  }
  if (isApiSlow && (isBrowserSlow || isServerSlow)) {
    return 'هر دو مسیر کُند هستند. یا اینترنت کلاینت ناپایدار است، یا هر دو سرور همزمان تحت فشار/اختلال شبکه هستند.';
  }
  // A dead series has no durations, so it does not register as slow. Without this check, API [50]
  // with a browser series of errors only would be called fast.
  const isAnyDead = isDead(api) || isBrowserDead || isServerDead;
  if (!isApiSlow && !isBrowserSlow && !isServerSlow && !isAnyDead) {
    return 'در این بازه هر دو سرور پایدار و سریع بودند. اگر گاهی عکس ۵ کیلوبایتی ۳۰ ثانیه طول می‌کشد، قطعی متناوب هاست دانلود است؛ همین تست را وقتی کُندی دیدی دوباره بگیر.';
  }
  return 'نمونه‌ها ثبت شد؛ اعداد بالا را برای min / p50 / max مقایسه کن.';
}
