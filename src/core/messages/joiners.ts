/** Persian texts come with and without zero-width non-joiners, so they are compared without. */
export const withoutJoiners = (text: string) => text.replaceAll('\u200c', '');
