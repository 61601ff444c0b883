import { Refusal } from '../refusal.ts';

/** Converts Persian and Arabic digits to ASCII and drops direction marks, which copied numbers contain. */
export function plainDigits(text: string): string {
  return text
    .replace(/[۰-۹]/g, (digit) => String(digit.charCodeAt(0) - 0x6f0))
    .replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - 0x660))
    .replace(/[\u061c\u200c-\u200f\u202a-\u202e\u2066-\u2069]/g, '');
}

/** Normalises an Iranian or international number to "+" and digits; null for anything else. */
export function findPhone(typed: string): string | null {
  const text = plainDigits(typed).replace(/[\s().-]/g, '');
  if (!/^\+?\d+$/.test(text)) return null;
  const international = text.replace(/^00/, '+');
  if (international.startsWith('+')) {
    // Some people keep the leading zero after the country code: +98 0912 ...
    const phone = international.replace(/^\+980/, '+98');
    return /^\+[1-9]\d{7,14}$/.test(phone) ? phone : null;
  }
  const mobile = /^(?:98|0)?(9\d{9})$/.exec(text)?.[1];
  return mobile ? `+98${mobile}` : null;
}

export function readPhone(typed: string): string {
  if (typed.trim() === '') throw new Refusal('Phone number is required');
  if (typed.length > 32) throw new Refusal('Phone number is too long');
  const phone = findPhone(typed);
  if (phone) return phone;
  const hasOnlyDigits = /^[\d\s().+-]+$/.test(plainDigits(typed));
  throw new Refusal(
    hasOnlyDigits ? 'Phone number must be a valid international number' : 'Phone number is invalid',
  );
}

/** "+98 912 *** 4567" */
export const maskPhone = (phone: string) =>
  `${phone.slice(0, 3)} ${phone.slice(3, 6)} *** ${phone.slice(-4)}`;
