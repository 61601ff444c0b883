const timeZone = 'Asia/Tehran';

/** "۱۴۰۴ دی ۵, جمعه" */
export const tehranFullDateFormat = new Intl.DateTimeFormat('fa-IR', { dateStyle: 'full', timeZone });

/** "۰۷:۰۵" */
export const tehranClockFormat = new Intl.DateTimeFormat('fa-IR', {
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
  timeZone,
});

/** "۵ دی" */
export const tehranMonthDayFormat = new Intl.DateTimeFormat('fa-IR', {
  month: 'short',
  day: 'numeric',
  timeZone,
});
