import { getServerNow } from '#core/match/clock.ts';

type DateValue = Date | number | string;

const locale = 'fa-IR-u-ca-persian-nu-latn';
const tehran = 'Asia/Tehran';

const formats = new Map<string, Intl.DateTimeFormat>();

/** Kept, because making one takes far longer than using it, and a chat shows many times. */
function formatOf(options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  const key = JSON.stringify(options);
  const known = formats.get(key);
  if (known) return known;
  const format = new Intl.DateTimeFormat(locale, options);
  formats.set(key, format);
  return format;
}

function format(value: DateValue, options: Intl.DateTimeFormatOptions): string {
  const date = new Date(value);
  return Number.isNaN(date.getTime()) ? '' : formatOf(options).format(date);
}

/** Persian calendar and Latin digits, in the device's time zone by default. */
export function formatFaDate(value: DateValue, options: Intl.DateTimeFormatOptions = {}): string {
  return format(value, options);
}

export function formatFaTime(value: DateValue, options: Intl.DateTimeFormatOptions = {}): string {
  return format(value, { hour: '2-digit', minute: '2-digit', ...options });
}

export function formatFaDateTime(value: DateValue): string {
  return format(value, { dateStyle: 'medium', timeStyle: 'short' });
}

function startOfLocalDay(value: DateValue): number {
  return new Date(value).setHours(0, 0, 0, 0);
}

function datePart(date: DateValue, part: 'day' | 'month' | 'year', options: Intl.DateTimeFormatOptions) {
  const parts = formatOf(options).formatToParts(new Date(date));
  return parts.find((candidate) => candidate.type === part)?.value ?? '';
}

export function formatChatDayLabel(value: DateValue): string {
  const start = startOfLocalDay(value);
  if (Number.isNaN(start)) return '';
  // Rounded, because days with a change to or from daylight saving time have 23 or 25 hours.
  const daysAgo = Math.round((startOfLocalDay(getServerNow()) - start) / 86_400_000);
  if (daysAgo === 0) return 'امروز';
  if (daysAgo === 1) return 'دیروز';
  const options = { day: 'numeric', month: 'long', year: 'numeric' } as const;
  const [day, month, year] = (['day', 'month', 'year'] as const).map((part) =>
    datePart(value, part, options),
  );
  return `\u200f${day} ${month} ${year}`;
}

/** "1404/03/09" */
export function formatTehranDate(date: DateValue = getServerNow()): string {
  const options = { year: 'numeric', month: '2-digit', day: '2-digit', timeZone: tehran } as const;
  return (['year', 'month', 'day'] as const).map((part) => datePart(date, part, options)).join('/');
}

/** "07:05" */
export function formatTehranTime(date: DateValue = getServerNow()): string {
  return formatFaTime(date, { hourCycle: 'h23', timeZone: tehran });
}

/** Whether a ban, timeout or subscription with this end is still active. */
export function isTimeInFuture(value: string | null | undefined, now: number = getServerNow()): boolean {
  return value ? Date.parse(value) > now : false;
}
