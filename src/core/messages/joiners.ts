/** Persian texts are written with or without zero-width non-joiners; remove them before comparing. */
export const withoutJoiners = (text: string) => text.replaceAll('\u200c', '');
