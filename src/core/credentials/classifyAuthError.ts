/*
 * Turns whatever a sign-in or session call has thrown into a kind and a message to show. Errors
 * that already carry a kind pass through, server errors are judged by status and code, and the
 * rest by name and text. The checks run from the most to the least specific, and the first match
 * decides. getAuthErrorDialogText then makes a title and a body from such a kind and message.
 */
import { withoutJoiners } from '../messages/joiners.ts';
import { translateServerMessage } from '../messages/translateServerMessage.ts';
import { ApiError } from '../rest/apiError.ts';
import {
  type AuthErrorKind,
  DeviceAuthError,
  deviceAuthMessages,
  isDatabaseError,
  isQuotaError,
  textOfError,
} from './deviceAuthError.ts';

export interface AuthErrorInfo {
  kind: AuthErrorKind;
  message: string;
  /** Seconds to wait; only with the kind "rate_limit". */
  retryAfter?: number;
}

const DEFAULT_RETRY_AFTER_SECONDS = 10;
const tooManyRequestsText = 'تعداد درخواست‌ها بیش از حد مجاز است';
const expiredSessionText = 'نشست ورود منقضی یا نامعتبر است. لطفاً دوباره وارد شوید.';

/**
 * Must be in lower case, because the text is lowered before the search.
 */
const proofRejections = [
  'proof',
  'device key',
  'possession',
  'session is not bound',
  'invalid or expired auth token',
  'missing bearer',
];

export function isDeviceProofRejection(text: string): boolean {
  const lowerCase = text.toLowerCase();
  return proofRejections.some((part) => lowerCase.includes(part));
}

/**
 * Must be written without joiners, because the checked text loses them before the comparison.
 */
const sessionInvalidTexts = [
  'نشست ورود نامعتبر',
  'نشست ورود منقضی',
  'نشست ورود پیدا نشد',
  'نشست شما در دستگاه دیگری',
  'حساب شما حذف شده',
];

/** Every message that ends a session begins with one of these texts, including `deviceAuthMessages.sessionInvalid`. */
export function isSessionInvalidMessage(text: string): boolean {
  const plain = withoutJoiners(text);
  return sessionInvalidTexts.some((part) => plain.includes(part));
}

function classifyApiError(error: ApiError, fallbackText: string): AuthErrorInfo {
  const { code, statusCode, message, retryAfter = 0 } = error;
  // The server's own text is dropped here: a 503 reads the same as no answer at all.
  if (statusCode === 0 || statusCode >= 500) return { kind: 'network', message: deviceAuthMessages.network };
  if (statusCode === 429) {
    return {
      kind: 'rate_limit',
      message: message || tooManyRequestsText,
      retryAfter: retryAfter > 0 ? retryAfter : DEFAULT_RETRY_AFTER_SECONDS,
    };
  }
  if (statusCode === 401 || statusCode === 403) {
    // Comes before the general texts, so that the user reads the server's message about the
    // deleted account.
    if (code === 'ACCOUNT_DELETED') return { kind: 'session_invalid', message };
    const isRejectedProof = isDeviceProofRejection(message);
    return {
      kind: 'session_invalid',
      message: isRejectedProof ? deviceAuthMessages.sessionInvalid : expiredSessionText,
    };
  }
  return { kind: 'unknown', message: message || fallbackText };
}

/** Converts any failure of a sign-in or a session to a kind and a message for the user. */
export function classifyAuthError(
  error: unknown,
  fallbackText: string = deviceAuthMessages.network,
): AuthErrorInfo {
  if (error instanceof DeviceAuthError) return { kind: error.kind, message: error.message };
  if (error instanceof ApiError) return classifyApiError(error, fallbackText);
  // Before the database check, since an error text can mention both a quota and a database; the
  // full storage is then what the user reads about.
  if (isQuotaError(error)) return { kind: 'storage_full', message: deviceAuthMessages.storageFull };

  const text = textOfError(error);
  const lowerCase = text.toLowerCase();
  // A browser without the interface fails with a text like "reading 'subtle'", which names only
  // the property.
  if (text.includes('WebCrypto is unavailable') || lowerCase.includes('subtle')) {
    return { kind: 'webcrypto_unavailable', message: deviceAuthMessages.webcryptoUnavailable };
  }
  const namesKey = ['failed to export device public key', 'cryptokey', 'ecdsa'];
  if (namesKey.some((part) => lowerCase.includes(part))) {
    return { kind: 'device_key', message: deviceAuthMessages.deviceKey };
  }
  if (isDatabaseError(error)) {
    return { kind: 'storage_unavailable', message: deviceAuthMessages.storageUnavailable };
  }
  // Texts with Arabic-script letters are shown as they are, others give way to the fallback. A
  // thrown string is not an Error and gets the fallback even in Persian.
  const isPersian = error instanceof Error && /[\u0600-\u06ff]/.test(text);
  return { kind: 'unknown', message: isPersian ? text : fallbackText };
}

/**
 * The Record type makes a new kind without a title a compile error.
 */
const dialogTitles: Record<AuthErrorKind, string> = {
  storage_full: 'حافظه گوشی پر است',
  storage_unavailable: 'مشکل ذخیره‌سازی',
  webcrypto_unavailable: 'مشکل امنیت دستگاه',
  device_key: 'مشکل امنیت دستگاه',
  session_invalid: 'نیاز به ورود دوباره',
  network: 'شما آفلاین هستید',
  rate_limit: 'درخواست‌ها زیاد است',
  unknown: 'مشکل در ارتباط',
};

export function getAuthErrorDialogText(kind: AuthErrorKind, message: string) {
  // Used when the translated message is empty, so the dialog has a body in any case.
  const emptyBody =
    kind === 'rate_limit'
      ? `${tooManyRequestsText}. کمی صبر کنید و دوباره تلاش کنید.`
      : deviceAuthMessages.network;
  return { title: dialogTitles[kind], body: translateServerMessage(message) || emptyBody };
}
