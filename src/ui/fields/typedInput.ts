/** Converts Persian and Arabic digits to ASCII. */
export function normalizeDigits(text: string): string {
  return text
    .replace(/[\u0660-\u0669]/g, (digit) => String(digit.charCodeAt(0) - 0x660))
    .replace(/[\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) - 0x6f0));
}

function digitsOf(text: string, most: number): string {
  return normalizeDigits(text).replace(/\D/g, '').slice(0, most);
}

/** Inserts the slashes of a date while it is typed: "1404/03/09". */
export function maskDateInput(text: string): string {
  const digits = digitsOf(text, 8);
  return [digits.slice(0, 4), digits.slice(4, 6), digits.slice(6)].filter(Boolean).join('/');
}

/** Inserts the colon of a time while it is typed: "07:05". */
export function maskTimeInput(text: string): string {
  const digits = digitsOf(text, 4);
  return [digits.slice(0, 2), digits.slice(2)].filter(Boolean).join(':');
}
