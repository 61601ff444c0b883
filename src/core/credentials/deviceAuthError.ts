/**
 * Defines the error that device storage and key failures are turned into, with its kinds and user
 * messages. toDeviceAuthError looks at the error first, then at the free space of the device, and
 * takes the caller's assumption last. The tests for quota and database errors compare names
 * exactly and search messages for known parts, because browsers report the same failure in
 * different ways. The messages are shared, so other code can show the same text for the same kind.
 */
export type AuthErrorKind =
  | 'storage_full'
  | 'storage_unavailable'
  | 'webcrypto_unavailable'
  | 'device_key'
  | 'session_invalid'
  | 'network'
  | 'rate_limit'
  | 'unknown';

/** Failures of the device's own storage or cryptography, which the server cannot solve. */
type CredentialErrorKind = 'storage_full' | 'storage_unavailable' | 'webcrypto_unavailable' | 'device_key';

export const deviceAuthMessages = {
  storageFull:
    'حافظه گوشی پر است و اپ نمی‌تواند اطلاعات ورود را ذخیره کند. چند گیگابایت فضا خالی کنید، کش اپ را پاک کنید و دوباره وارد شوید.',
  storageUnavailable:
    'ذخیره‌سازی امن روی این دستگاه در دسترس نیست. کش اپ را پاک کنید یا فضای حافظه را آزاد کنید و دوباره تلاش کنید.',
  webcryptoUnavailable:
    'امنیت دستگاه برای ورود در دسترس نیست. اپ را از نسخه رسمی نصب کنید یا بروزرسانی System WebView را بررسی کنید.',
  deviceKey:
    'ساخت کلید امنیتی دستگاه ناموفق بود. فضای حافظه را آزاد کنید، کش اپ را پاک کنید و دوباره وارد شوید.',
  sessionInvalid:
    'نشست ورود نامعتبر شد (کلید امنیتی دستگاه با سرور جور نیست). معمولاً به‌خاطر کمبود حافظه یا پاک شدن داده اپ است. فضای گوشی را آزاد کنید و دوباره وارد شوید.',
  network: 'اتصال به سرور برقرار نشد. اینترنت را بررسی کنید و دوباره تلاش کنید.',
} as const;

/**
 * Covers just the kinds that credentialError accepts; the others get their message elsewhere.
 */
const messageOfKind: Record<CredentialErrorKind, string> = {
  storage_full: deviceAuthMessages.storageFull,
  storage_unavailable: deviceAuthMessages.storageUnavailable,
  webcrypto_unavailable: deviceAuthMessages.webcryptoUnavailable,
  device_key: deviceAuthMessages.deviceKey,
};

/**
 * Other code recognises it with instanceof and then trusts its kind and message without looking at
 * the text.
 */
export class DeviceAuthError extends Error {
  override name = 'DeviceAuthError';
  readonly kind: AuthErrorKind;

  constructor(kind: AuthErrorKind, message: string) {
    super(message);
    this.kind = kind;
  }
}

export const credentialError = (kind: CredentialErrorKind) => new DeviceAuthError(kind, messageOfKind[kind]);

/**
 * A quota below 8 MiB counts as full, however little of it is used.
 */
const nearlyFullBytes = 8 * 1024 * 1024;
const nearlyFullShare = 0.95;

/**
 * Names are compared exactly, with their capitals; the texts below must be in lower case, as the
 * message is lowered first.
 */
const quotaNames = ['QuotaExceededError', 'NS_ERROR_DOM_QUOTA_REACHED'];
const quotaTexts = [
  'quotaexceeded',
  'quota exceeded',
  'the quota has been exceeded',
  'ns_error_dom_quota_reached',
];
const databaseNames = ['InvalidStateError', 'UnknownError', 'AbortError', 'VersionError', 'DataError'];
const databaseTexts = ['indexeddb', 'auth database', 'idb', 'database'];

/**
 * Asks for the property instead of the class, so objects that do not extend Error are recognised
 * by name too.
 */
const nameOfError = (error: unknown) =>
  typeof error === 'object' && error !== null && 'name' in error ? String(error.name) : '';

export function textOfError(error: unknown): string {
  if (error instanceof Error) return error.message;
  return typeof error === 'string' ? error : '';
}

/**
 * One of the two is enough: a known name with an empty message matches, and so does a plain string
 * with a known part.
 */
function matches(error: unknown, names: string[], texts: string[]) {
  const text = textOfError(error).toLowerCase();
  return names.includes(nameOfError(error)) || texts.some((part) => text.includes(part));
}

export const isQuotaError = (error: unknown) => matches(error, quotaNames, quotaTexts);

export const isDatabaseError = (error: unknown) => matches(error, databaseNames, databaseTexts);

async function isStorageNearlyFull(): Promise<boolean> {
  try {
    // A value the browser leaves out becomes 0, and a quota of 0 counts as unknown, not as full.
    // With a quota of 1000 MB, usage above 950 MB is nearly full.
    const { quota = 0, usage = 0 } = await navigator.storage.estimate();
    return quota > 0 && (quota < nearlyFullBytes || usage > quota * nearlyFullShare);
  } catch {
    // A browser without navigator.storage ends here too, and the error is then judged without the
    // estimate.
    return false;
  }
}

/** Determines the kind of failure; `assumed` is used when the error itself does not tell. */
export async function toDeviceAuthError(
  error: unknown,
  assumed: CredentialErrorKind = 'storage_unavailable',
): Promise<DeviceAuthError> {
  // Keeps the first decision when an error passes through here twice, as one from opening the
  // database may.
  if (error instanceof DeviceAuthError) return error;
  // The estimate is requested only when the error itself does not name the quota.
  if (isQuotaError(error) || (await isStorageNearlyFull())) return credentialError('storage_full');
  // A failed write is assumed to mean full storage, but a database error such as AbortError points
  // to the database itself. Other assumptions stay: an UnknownError while a key is made remains
  // device_key.
  if (assumed === 'storage_full' && isDatabaseError(error)) return credentialError('storage_unavailable');
  return credentialError(assumed);
}
