/**
 * A filter on a yes-or-no value, whose third choice, 'any', lets both values through.
 */
export type TriState = 'any' | 'yes' | 'no';

export const matchesTriState = (value: boolean, choice: TriState) =>
  choice === 'any' || value === (choice === 'yes');
