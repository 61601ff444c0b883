import type { PresencePeaksReport } from '#rules/records/staffPeople.ts';
import { faNumberFormat } from '#ui/text/format.ts';

export interface PeakDay {
  /** "YYYY-MM-DD" in Tehran. */
  day: string;
  /** Noon, so that it is the same day in Tehran. */
  date: Date;
  hourlyPeaks: readonly (number | null)[];
  /** The day's peak; null when nothing was recorded. */
  count: number | null;
}

export interface PeakSelection {
  day: string;
  hour: number | null;
}

const hourDigitsFormat = new Intl.NumberFormat('fa-IR', { minimumIntegerDigits: 2, useGrouping: false });

/** "۰۷:۰۰" */
export const hourLabel = (hour: number) => `${hourDigitsFormat.format(hour)}:۰۰`;

export const describePeakCount = (count: number | null) =>
  count === null ? 'داده‌ای ثبت نشده' : `${faNumberFormat.format(count)} کاربر آنلاین هم‌زمان`;

/** Oldest first. */
export const peakDaysOf = (report: PresencePeaksReport | undefined): PeakDay[] =>
  [...(report?.days ?? [])].reverse().map(({ day, hourlyPeaks }) => {
    const counts = hourlyPeaks.filter((count) => count !== null);
    return {
      day,
      date: new Date(`${day}T12:00:00Z`),
      hourlyPeaks,
      count: counts.length > 0 ? Math.max(...counts) : null,
    };
  });

/** The latest day when nothing, or a day that is no longer listed, has been chosen. */
export function resolveSelection(days: readonly PeakDay[], selection: PeakSelection | null) {
  const chosen = days.find(({ day }) => day === selection?.day);
  return { day: chosen ?? days.at(-1), hour: chosen ? (selection?.hour ?? -1) : -1 };
}

export const hourPointsOf = ({ hourlyPeaks }: PeakDay) =>
  hourlyPeaks.map((count, hour) => ({ label: `از ${hourLabel(hour)} تا ${hourLabel(hour + 1)}`, count }));
