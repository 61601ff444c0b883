export type WritingDirection = 'rtl' | 'ltr';

const step = 5;

export const clampPercent = (value: number): number => Math.min(100, Math.max(0, Math.round(value)));

/** Null for a track without a size. */
export function percentAt(
  x: number,
  track: Pick<DOMRect, 'left' | 'right' | 'width'>,
  direction: WritingDirection,
): number | null {
  if (track.width <= 0) return null;
  const distance = direction === 'rtl' ? track.right - x : x - track.left;
  return clampPercent((distance / track.width) * 100);
}

/** The value after a key press, or null for a key without a function. */
export function percentAfterKey(key: string, value: number, direction: WritingDirection): number | null {
  const [more, less] = direction === 'rtl' ? ['ArrowLeft', 'ArrowRight'] : ['ArrowRight', 'ArrowLeft'];
  if (key === 'Home') return 0;
  if (key === 'End') return 100;
  if (key === 'ArrowUp' || key === more) return clampPercent(value + step);
  if (key === 'ArrowDown' || key === less) return clampPercent(value - step);
  return null;
}

export const stepPercent = (value: number, direction: 1 | -1): number =>
  clampPercent(value + direction * step);
