/*
 * Fetches the report of peak user counts and shows it as two linked charts, one bar per day and
 * one per hour of the chosen day. PeakOnlineTab owns the request and its notices, and PeakReport
 * owns the selection. Both the daily chart and the select field pick the day, and the hourly chart
 * picks an hour within it. The selection is resolved against the report on each render, so it
 * stays valid when a refresh brings other days.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { getAdminPresencePeaks } from '#core/rest/staff/adminPresence.ts';
import { readSessionToken } from '#core/session/store.ts';
import type { PresencePeaksReport } from '#rules/records/staffPeople.ts';
import { SelectField } from '#ui/fields/SelectField.tsx';
import { ErrorNotice } from '../lists/ListNotice.tsx';
import { QuietButton } from '../lists/QuietButton.tsx';
import { askedOnce } from '../lists/useStaffData.ts';
import { tehranClockFormat, tehranFullDateFormat, tehranMonthDayFormat } from '../tehranFormats.ts';
import { PeakBarChart } from './PeakBarChart.tsx';
import {
  describePeakCount,
  hourLabel,
  hourPointsOf,
  type PeakDay,
  type PeakSelection,
  peakDaysOf,
  resolveSelection,
} from './peakDays.ts';

/**
 * The last tick is 24, not 0, because it marks the end of the day at the right edge of the plot.
 */
const hourTicks = [0, 6, 12, 18, 24].map(hourLabel);

/** The most people who were connected at once, for each of the last days and for the hours of one of them. */
export function PeakOnlineTab() {
  // For a minute after loading, reopening the tab uses the cached report. The refresh button calls
  // refetch, which asks the server regardless of that age.
  const report = useQuery({
    ...askedOnce,
    queryKey: ['admin-presence-peaks'],
    // The signal lets the query library cancel the request when its result is no longer wanted.
    queryFn: ({ signal }) => getAdminPresencePeaks(readSessionToken(), signal),
    staleTime: 60_000,
  });
  // The waiting notice depends on isPending and so appears only before the first result, while the
  // button is disabled during any fetch. If a refresh fails, the error stands above the report
  // that is still held.
  return (
    <div className="flex min-h-0 flex-1 flex-col gap-2 overflow-y-auto overscroll-contain">
      <header className="flex items-center justify-between gap-3 rounded-xl bg-white p-3">
        <div>
          <h2 dir="ltr" lang="en" className="text-right text-lg font-extrabold">
            Peak Online
          </h2>
          <p className="text-xs leading-5 font-bold text-ink/70">
            بیشترین تعداد کاربران متصل هم‌زمان در ۳۰ روز اخیر، به وقت تهران
          </p>
        </div>
        <QuietButton disabled={report.isFetching} onClick={() => report.refetch()}>
          به‌روزرسانی
        </QuietButton>
      </header>
      {report.isPending && (
        <p role="status" className="rounded-xl bg-white px-4 py-8 text-center font-bold text-ink/70">
          در حال دریافت گزارش…
        </p>
      )}
      {report.isError && <ErrorNotice text="دریافت گزارش انجام نشد. دوباره امتحان کنید." />}
      {report.data && <PeakReport report={report.data} />}
    </div>
  );
}

function PeakReport({ report }: { report: PresencePeaksReport }) {
  // Null until the staff choose something; resolveSelection then gives the latest day and no hour.
  const [selection, setSelection] = useState<PeakSelection | null>(null);
  const days = peakDaysOf(report);
  const { day, hour } = resolveSelection(days, selection);
  const [oldest] = days;
  // A report without days shows nothing. After this check both day and oldest are defined for the
  // rest of the component.
  if (!day || !oldest) return null;

  const nameOf = ({ date }: PeakDay) => tehranFullDateFormat.format(date);
  // Choosing a day clears the hour, so an hour picked on one day does not carry over to the next.
  // An undefined day, from an index outside the list, is ignored.
  const choose = (chosen: string | undefined) => chosen && setSelection({ day: chosen, hour: null });
  const hours = hourPointsOf(day);
  // With no hour chosen the index is -1, which gives undefined, and the status line asks for an
  // hour instead.
  const shownHour = hours[hour];
  const measuredAt = new Date(report.measuredAt);
  // An hour is stored together with the day on display. This matters when that day was shown only
  // by default, because resolveSelection drops an hour whose day was not chosen. Searching for day
  // with indexOf works by identity, as the resolved day is an element of the same array.
  return (
    <>
      <p className="px-1 text-xs font-bold text-ink/70">
        داده‌ها تا {tehranFullDateFormat.format(measuredAt)}، ساعت {tehranClockFormat.format(measuredAt)}
      </p>
      <ChartBox status={`${nameOf(day)} · ${describePeakCount(day.count)}`}>
        <PeakBarChart
          label="نمودار اوج روزانه در ۳۰ روز اخیر"
          points={days.map((point) => ({ label: nameOf(point), count: point.count }))}
          ticks={[oldest, days.at(-1) ?? oldest].map(({ date }) => tehranMonthDayFormat.format(date))}
          selectedIndex={days.indexOf(day)}
          onSelect={(index) => choose(days[index]?.day)}
        />
      </ChartBox>
      <SelectField
        size="sm"
        label="روز گزارش ساعتی"
        options={days.map((point) => ({ value: point.day, label: nameOf(point) }))}
        value={day.day}
        onChange={(event) => choose(event.target.value)}
      />
      <ChartBox
        status={
          shownHour
            ? `${shownHour.label} · ${describePeakCount(shownHour.count)}`
            : 'برای دیدن اوج ساعتی این روز، یک ساعت را انتخاب کنید.'
        }
      >
        <PeakBarChart
          label="نمودار اوج ساعتی روز انتخاب‌شده"
          points={hours}
          ticks={hourTicks}
          selectedIndex={hour}
          onSelect={(index) => setSelection({ day: day.day, hour: index })}
        />
      </ChartBox>
    </>
  );
}

/**
 * The status role makes screen readers announce the new text when another bar is selected.
 */
function ChartBox({ status, children }: { status: string; children: ReactNode }) {
  return (
    <section className="rounded-xl bg-white p-3">
      <p role="status" className="mb-3 text-sm font-extrabold">
        {status}
      </p>
      {children}
    </section>
  );
}
