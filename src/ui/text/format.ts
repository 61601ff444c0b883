/**
 * Turns numbers and sign-in data into short interface text, mostly Persian. Byte sizes are clamped
 * by atLeastZero, matched to a unit and rounded before formatNumber groups the digits. The unit
 * searches take the first entry that fits, so this list must stay ordered from largest to
 * smallest.
 */
const byteSizeUnits = [
  { size: 1024 ** 3, word: 'گیگابایت' },
  { size: 1024 ** 2, word: 'مگابایت' },
  { size: 1024, word: 'کیلوبایت' },
] as const;

const appSourceLabels: Record<string, string> = {
  myket: 'مایکت',
  bazaar: 'بازار',
  direct: 'نسخه معمولی',
  web: 'نسخه تحت وب',
};

/** "۱۲٬۳۴۵" */
export const faNumberFormat = new Intl.NumberFormat('fa-IR');

const numberFormat = new Intl.NumberFormat('en-US', { maximumFractionDigits: 3 });

export function formatNumber(value: number): string {
  return numberFormat.format(value);
}

function atLeastZero(value: number): number {
  // Math.max(0, NaN) is NaN, so non-finite input, Infinity included, is turned into 0 first.
  return Number.isFinite(value) ? Math.max(0, value) : 0;
}

function formatAmountInUnit(bytes: number, unitSize: number): string {
  const amount = Math.max(0, bytes) / unitSize;
  // One decimal below 100, none from there on: 1536 bytes give 1.5, 250.4 mebibytes give 250.
  return formatNumber(amount >= 100 ? Math.round(amount) : Math.round(amount * 10) / 10);
}

export function formatByteSize(bytes: number): string {
  const size = atLeastZero(bytes);
  const unit = byteSizeUnits.find((candidate) => candidate.size <= size);
  return unit
    ? `${formatAmountInUnit(size, unit.size)} ${unit.word}`
    : `${formatNumber(Math.round(size))} بایت`;
}

/** "12 از 150 مگابایت": both numbers use the total's unit, so that it does not change during a download. */
export function formatByteProgress(loaded: number, total: number): string {
  const size = atLeastZero(total);
  const unit = byteSizeUnits.find((candidate) => candidate.size <= size);
  // A total under 1024 bytes has no unit here, so both numbers then carry their own word.
  return unit
    ? `${formatAmountInUnit(atLeastZero(loaded), unit.size)} از ${formatAmountInUnit(size, unit.size)} ${unit.word}`
    : `${formatByteSize(loaded)} از ${formatByteSize(size)}`;
}

/** "نسخه 2.0.16 از مایکت": version and source of the app with which the user last signed in. */
export function formatLastLoginSource(user: {
  lastLoginAppVersion?: string | null;
  lastLoginAppSource?: string | null;
}): string {
  // A version of only spaces becomes empty and counts as missing below.
  const version = user.lastLoginAppVersion?.trim();
  const source = user.lastLoginAppSource;
  // A source without a label is shown as it stands.
  const label = source ? (appSourceLabels[source] ?? source) : '';
  if (version) return label ? `نسخه ${version} از ${label}` : `نسخه ${version}`;
  return label || 'هنوز ثبت نشده';
}

/** Minutes can exceed 59: 75:03. */
export function formatMediaClock(seconds: number): string {
  // Rounding down keeps a second from showing before it is complete: 7.9 gives 0:07.
  const whole = Math.floor(atLeastZero(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
