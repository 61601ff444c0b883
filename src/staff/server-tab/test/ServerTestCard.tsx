/*
 * Runs the connection test from a button and shows its progress and results in a dialog.
 * `useServerTest` owns the run and its three series of samples; this component keeps only whether
 * the dialog is open. As samples arrive, each series goes to its own card, and the summaries of
 * all three go to `diagnoseServerTest` for a one-sentence verdict. Closing the dialog also stops
 * the run, while the stop button leaves the dialog open with the samples taken so far.
 */
import { useState } from 'react';
import { parseUrl } from '#core/addresses.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import { AppDialog } from '#ui/dialogs/AppDialog.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { StaffCard } from '../StaffCard.tsx';
import { diagnoseServerTest } from './diagnose.ts';
import { ProbeSeriesCard } from './ProbeSeriesCard.tsx';
import { summarizeProbeSamples } from './samples.ts';
import { serverTestSeconds, useServerTest } from './useServerTest.ts';

interface ServerTestCardProps {
  /**
   * Handed to the test, and also used to name the host in a hint. Both work without it.
   */
  downloadHostPublicBaseUrl?: string;
}

/** Finds out which way is slow: to the server, to the download host, or between the two. */
export function ServerTestCard({ downloadHostPublicBaseUrl }: ServerTestCardProps) {
  const [isOpen, setOpen] = useState(false);
  const { elapsed, isRunning, series, runServerTest, stop } = useServerTest(downloadHostPublicBaseUrl);
  // `api` is the browser's way to the server, `browserDownload` the browser's way to the download
  // host, and `serverDownload` the server's own way to that host. The verdict depends on comparing
  // them, so they must not be swapped when passed on below.
  const { api, browserDownload, serverDownload } = series;
  // One sample in one of the series is enough for a verdict. Until then a waiting text stands in
  // its place, and after the run this also tells "finished" from "ready".
  const hasSamples = api.length + browserDownload.length + serverDownload.length > 0;
  // A missing or unreadable address gives an empty name, and the hint below then leaves out its
  // brackets altogether.
  const hostName = parseUrl(downloadHostPublicBaseUrl ?? '')?.hostname ?? '';
  // Stops the run first, so that no test goes on behind a closed dialog.
  const close = () => {
    stop();
    setOpen(false);
  };

  // The bar's width is the elapsed share of `serverTestSeconds`, capped at 100% so that a late
  // tick cannot push it past the end. Half the time gives 50%.
  return (
    <StaffCard
      title="تست سرور"
      note="۶۲۰ ثانیه از مرورگر شما به سرور ابری و هاست دانلود درخواست می‌زند، و همزمان از خود VPS هم هاست دانلود را اندازه می‌گیرد تا مشخص شود کُندی از کجاست."
    >
      <Button3D
        text={isRunning ? 'در حال تست...' : 'شروع تست'}
        color="blue"
        height="38px"
        disabled={isRunning}
        onClick={() => {
          setOpen(true);
          // Not awaited: the run lasts for minutes, and its progress reaches the dialog through
          // the hook's state.
          void runServerTest();
        }}
      />
      <p className="text-xs leading-5 text-ink/70">
        این تست سبک است و سرور را مسدود نمی‌کند. نتیجه به‌صورت زنده در دیالوگ دیده می‌شود.
      </p>
      <AppDialog open={isOpen} onClose={close} title="نتیجه تست سرور" avatarType={1}>
        <div className="flex flex-col gap-3">
          <div>
            <p className="flex justify-between text-sm font-extrabold">
              {isRunning ? 'در حال نمونه‌گیری...' : hasSamples ? 'تست تمام شد' : 'آماده'}
              <span dir="ltr" className="tabular-nums">
                {elapsed} / {serverTestSeconds}s
              </span>
            </p>
            <div className="mt-1.5 h-2.5 overflow-clip rounded-full bg-ink/10">
              <div
                className={joinClasses('h-full rounded-full', isRunning ? 'bg-[#38a5e8]' : 'bg-[#3fae38]')}
                style={{ width: `${Math.min(100, (elapsed / serverTestSeconds) * 100)}%` }}
              />
            </div>
          </div>
          <ProbeSeriesCard
            title="سرور ابری از مرورگر شما"
            hint="GET /api/health — همان مسیری که اگر کُند شود دیالوگ آفلاین می‌آید"
            samples={api}
          />
          <ProbeSeriesCard
            title="هاست دانلود از مرورگر شما"
            hint={`درخواست مستقیم به آدرس عمومی هاست${hostName && ` (مثل ${hostName})`}`}
            samples={browserDownload}
          />
          <ProbeSeriesCard
            title="هاست دانلود از سرور ابری (VPS)"
            hint="VPS فایل کوچک را از هاست دانلود می‌گیرد — مقایسه با تست خودت از سرور"
            samples={serverDownload}
          />
          <p role="status" className="rounded-2xl bg-ink p-3 text-sm leading-6 font-bold text-white">
            {hasSamples
              ? diagnoseServerTest(
                  summarizeProbeSamples(api),
                  summarizeProbeSamples(browserDownload),
                  summarizeProbeSamples(serverDownload),
                )
              : 'منتظر اولین نمونه...'}
          </p>
          <div className="flex gap-2">
            {isRunning && (
              <Button3D text="توقف تست" color="red" height="40px" className="flex-1" onClick={stop} />
            )}
            <Button3D text="بستن" height="40px" className="flex-1" onClick={close} />
          </div>
        </div>
      </AppDialog>
    </StaffCard>
  );
}
