/**
 * Formats dates in Persian, pinned to Tehran time so that the result does not depend on the
 * device's own time zone.
 */
const tehranTimeZone = 'Asia/Tehran';

const fullDateParts = new Intl.DateTimeFormat('fa-IR', { dateStyle: 'full', timeZone: tehranTimeZone });

/** "جمعه ۵ دی ۱۴۰۴"; browsers put the parts in another order. */
export const tehranFullDateFormat = {
  format(date: Date | number): string {
    const parts = fullDateParts.formatToParts(date);
    // This array fixes the output order. Separators that Intl adds are left out, and single spaces
    // join the four parts.
    return (['weekday', 'day', 'month', 'year'] as const)
      .map((name) => parts.find(({ type }) => type === name)?.value)
      .join(' ');
  },
};

/** "۰۷:۰۵" */
export const tehranClockFormat = new Intl.DateTimeFormat('fa-IR', {
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
  timeZone: tehranTimeZone,
});

/** "۵ دی" */
export const tehranMonthDayFormat = new Intl.DateTimeFormat('fa-IR', {
  month: 'short',
  day: 'numeric',
  timeZone: tehranTimeZone,
});
