import { buttonDepth } from '../palette.ts';

/** "auto" stays; a text counts with the number at its start, 48 without one; never below 24. */
export function clampPanelHeight(height: string | number): number | 'auto' {
  if (height === 'auto') return 'auto';
  const given = Number.parseInt(String(height), 10);
  return Math.max(buttonDepth + 20, Number.isNaN(given) ? 48 : given);
}
