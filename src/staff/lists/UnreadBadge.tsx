/*
 * Draws a count in a red pill that is round for one digit and widens for longer numbers.
 */
import { formatNumber } from '#ui/text/format.ts';

/** Nothing at 0. */
export function UnreadBadge({ count }: { count: number }) {
  if (count <= 0) return null;
  return (
    <span className="grid h-5 min-w-5 shrink-0 place-items-center rounded-full bg-[#d81e3f] px-1.5 text-xs font-bold text-white">
      {formatNumber(count)}
    </span>
  );
}
