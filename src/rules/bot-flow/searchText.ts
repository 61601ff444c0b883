const digitsFrom = (text: string, zero: number) =>
  text.replace(/\p{Nd}/gu, (digit) => {
    const value = (digit.codePointAt(0) ?? 0) - zero;
    return value >= 0 && value <= 9 ? String(value) : digit;
  });

/** The form in which texts are searched and compared: one spelling of letters, digits and spaces. */
export function normalizeSearchText(text: string): string {
  const letters = text.normalize('NFKC').toLowerCase().replace(/[يى]/g, 'ی').replace(/ك/g, 'ک');
  return digitsFrom(digitsFrom(letters, 0x6f0), 0x660)
    .replace(/[\s\u200c]+/g, ' ')
    .trim();
}
