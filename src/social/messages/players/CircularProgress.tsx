/*
 * Draws a progress ring from two equal circles, the upper one dashed so that only a part of it
 * shows.
 */
import { joinClasses } from '#ui/joinClasses.ts';

interface CircularProgressProps {
  percent: number;
  /** Pixels. */
  size: number;
  strokeWidth?: number;
  trackClassName?: string;
  progressClassName?: string;
  /** Spins while the progress is unknown. */
  indeterminate?: boolean;
}

/** A ring centred over its parent. */
export function CircularProgress({
  percent,
  size,
  strokeWidth = 3,
  trackClassName = 'stroke-white/30',
  progressClassName = 'stroke-white',
  indeterminate = false,
}: CircularProgressProps) {
  // A stroke lies half outside its radius, so this keeps it within the box: size 40 and width 3
  // give 18.5, with the outer edge at 20.
  const radius = (size - strokeWidth) / 2;
  const length = 2 * Math.PI * radius;
  // The share of the ring left open. 25 percent gives 0.75 and 130 is held at 100, giving 0; the
  // spinning ring shows a fixed 28 percent.
  const rest = indeterminate ? 0.72 : 1 - Math.min(100, Math.max(0, percent)) / 100;
  const circle = { cx: size / 2, cy: size / 2, r: radius, strokeWidth, fill: 'none' };
  return (
    <svg
      width={size}
      height={size}
      className={joinClasses('absolute inset-0 m-auto', indeterminate && 'animate-spin')}
      aria-hidden="true"
    >
      <circle {...circle} className={trackClassName} />
      <circle
        {...circle}
        className={joinClasses(
          progressClassName,
          !indeterminate && 'transition-[stroke-dashoffset] duration-150',
        )}
        strokeLinecap="round"
        strokeDasharray={length}
        strokeDashoffset={length * rest}
        transform={`rotate(-90 ${size / 2} ${size / 2})`}
      />
    </svg>
  );
}
