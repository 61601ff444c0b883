/*
 * Converts between Persian dates and points in time, and checks birth dates with the result. The
 * calendar itself comes from `Intl`: one direction reads a formatted date, the other estimates the
 * Gregorian day and lets the formatter confirm it, so no leap year rule is needed here. A birth
 * date is parsed, looked up in the calendar, rewritten in padded form and then checked for age.
 */
import { Refusal } from '../refusal.ts';
import { plainDigits } from './phone.ts';

export interface PersianDate {
  year: number;
  month: number;
  day: number;
}

const dayMs = 86_400_000;
/** Tehran's offset from UTC, without daylight saving time. */
export const tehranOffsetMs = 3.5 * 3_600_000;
/**
 * The locale asks for Latin digits, because `readFormat` turns the parts into numbers with
 * `Number`.
 */
const formatIn = (timeZone: string) =>
  new Intl.DateTimeFormat('en-u-ca-persian-nu-latn', {
    timeZone,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
  });
const utcFormat = formatIn('UTC');
const tehranFormat = formatIn('Asia/Tehran');

function readFormat(format: Intl.DateTimeFormat, time: number): PersianDate {
  const parts = new Map(format.formatToParts(time).map(({ type, value }) => [type, Number(value)]));
  return { year: parts.get('year') ?? 0, month: parts.get('month') ?? 0, day: parts.get('day') ?? 0 };
}

/** Today's date in Tehran, by which birthdays are found. */
export const persianDateInTehran = (time: number) => readFormat(tehranFormat, time);

/** Midnight UTC of the Gregorian day of this Persian date; null when the date does not exist. */
export function findPersianDay({ year, month, day }: PersianDate): number | null {
  if (month < 1 || month > 12 || day < 1 || day > 31) return null;
  // Counted from 0. Months are taken as 31 days, less one for each 30-day month already past:
  // 1403/12/30 gives 341 - 5 + 29 = 365.
  const dayOfYear = (month - 1) * 31 - Math.max(0, month - 7) + day - 1;
  // For 1403/01/01 the guess is 21 March 2024, which is the second day of that year; the next
  // candidate, a day earlier, matches.
  const guess = Date.UTC(year + 621, 2, 21) + dayOfYear * dayMs;
  // The Persian year begins between 19 and 22 March.
  for (const time of [guess, guess - dayMs, guess + dayMs, guess - 2 * dayMs]) {
    const found = readFormat(utcFormat, time);
    if (found.year === year && found.month === month && found.day === day) return time;
  }
  // A date such as 1402/12/30 ends here, since the formatter gives none of the candidates that
  // name.
  return null;
}

/**
 * Checks the form only: 1403/13/01 is returned, and `findPersianDay` has to reject it.
 */
export function parsePersianDate(text: string): PersianDate | null {
  const match = /^(\d{4})[/-](\d{1,2})[/-](\d{1,2})$/.exec(plainDigits(text).trim());
  return match ? { year: Number(match[1]), month: Number(match[2]), day: Number(match[3]) } : null;
}

export const writePersianDate = ({ year, month, day }: PersianDate) =>
  `${year}/${String(month).padStart(2, '0')}/${String(day).padStart(2, '0')}`;

let today = { until: 0, date: persianDateInTehran(0) };

/** Needed at every request, so it is cached for a minute. */
function dateToday(now: number): PersianDate {
  // The second condition renews the date when the clock has gone back to before the cached minute.
  if (now >= today.until || now < today.until - 60_000) {
    today = { until: now + 60_000, date: persianDateInTehran(now) };
  }
  return today.date;
}

export function ageOn(birthDate: string | null, now: number): number | null {
  const birth = birthDate && parsePersianDate(birthDate);
  if (!birth) return null;
  const { year, month, day } = dateToday(now);
  // Someone born on 1380/07/15 is 1404 - 1380 - 1 = 23 on 1404/07/14 and 24 a day later. A
  // birthday on 12/30 counts from the new year when the year has no such day.
  const hadBirthday = month > birth.month || (month === birth.month && day >= birth.day);
  return year - birth.year - (hadBirthday ? 0 : 1);
}

export function readBirthDate(text: string, now: number): string {
  if (text.length > 32) throw new Refusal('Birth date is too long');
  const date = parsePersianDate(text);
  if (!date) throw new Refusal('Birth date must be in YYYY/MM/DD format');
  if (findPersianDay(date) === null) throw new Refusal('Birth date is invalid');
  const written = writePersianDate(date);
  // A future date gives a negative age. A year such as 0999 loses its zero in writing and can't be
  // parsed again, so its null becomes -1; both fall below the minimum.
  const age = ageOn(written, now) ?? -1;
  if (age < 3 || age > 120) throw new Refusal('Age is invalid');
  return written;
}
