import { buttonDepth } from '../palette.ts';

/** Returns "auto" unchanged, else a number of pixels, at least 24; an invalid text counts as 48. */
export function clampPanelHeight(height: string | number): number | 'auto' {
  if (height === 'auto') return 'auto';
  const given = Number.parseInt(String(height), 10);
  return Math.max(buttonDepth + 20, Number.isNaN(given) ? 48 : given);
}
