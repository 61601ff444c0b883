import { buttonDepth, raisedBorder } from '../palette.ts';

/** Height of the whole button for a given face height: "auto" is 48 px, "36px" is 36. */
export function buttonFrameHeight(height: string | number): number {
  if (height === 'auto') return 48 + buttonDepth + 2 * raisedBorder;
  const given = Number.parseInt(String(height), 10);
  return Math.max(24, Number.isNaN(given) ? 40 : given) + 2 * raisedBorder;
}

export function iconButtonSizes(size: number, iconSize?: number) {
  const side = Math.max(26, size);
  return { side, icon: iconSize ?? Math.round((side - 10) * 0.72) };
}
