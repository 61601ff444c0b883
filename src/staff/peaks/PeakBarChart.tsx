/*
 * Draws a row of bars that are also buttons, with a scale on the left and texts below. The caller
 * owns the selection: a click reports the bar's index, and the highlight follows selectedIndex.
 * Each bar's height is its share of the highest count, so charts with different data do not share
 * a scale.
 */
import { joinClasses } from '#ui/joinClasses.ts';
import { faNumberFormat } from '#ui/text/format.ts';
import { describePeakCount } from './peakDays.ts';

interface PeakBarChartProps {
  /** Null where nothing was recorded. */
  points: readonly { label: string; count: number | null }[];
  /**
   * Read out as the name of the whole group of bars.
   */
  label: string;
  /** Texts spread under the plot, from its left edge to its right one. */
  ticks: readonly string[];
  /** -1 for none. */
  selectedIndex: number;
  /**
   * Receives the position in points, also for a bar without data, which stays clickable.
   */
  onSelect: (index: number) => void;
}

/** Time runs from left to right, also in a right-to-left page. */
export function PeakBarChart({ points, label, ticks, selectedIndex, onSelect }: PeakBarChartProps) {
  // At least 1, so that a chart with only zeros or nulls never divides by zero. With counts of 300
  // and 1200 the highest is 1200, and the first bar gets 25% of the height. A recorded 0 still
  // shows as a strip of 2px, whereas null draws no bar at all.
  const most = Math.max(1, ...points.map(({ count }) => count ?? 0));
  return (
    <fieldset
      dir="ltr"
      aria-label={label}
      className="grid min-w-0 grid-cols-[auto_minmax(0,1fr)] gap-x-2 gap-y-1 text-xs font-bold text-ink/70"
    >
      <span className="flex h-24 flex-col justify-between text-right leading-none" aria-hidden="true">
        <span>{faNumberFormat.format(most)}</span>
        <span>{faNumberFormat.format(0)}</span>
      </span>
      <span className="flex h-24 border-b border-ink/25 bg-[linear-gradient(rgb(38_38_79/8%)_1px,transparent_1px)] bg-size-[100%_24px]">
        {points.map((point, index) => {
          // Serves as tooltip and accessible name, as the bar itself carries no text. The point's
          // label is also the React key, so labels must differ within one chart.
          const name = `${point.label} · ${describePeakCount(point.count)}`;
          const isSelected = index === selectedIndex;
          return (
            <button
              key={point.label}
              type="button"
              aria-label={name}
              title={name}
              aria-pressed={isSelected}
              className={joinClasses(
                'flex min-w-0 flex-1 items-end px-px outline-offset-0 hover:bg-ink/5',
                isSelected && 'rounded-t-sm bg-deep/15 outline-2 outline-ink',
              )}
              onClick={() => onSelect(index)}
            >
              {point.count !== null && (
                <span
                  className={joinClasses('w-full rounded-t-xs', isSelected ? 'bg-deep' : 'bg-[#5b9fd4]')}
                  style={{ height: `max(2px, ${(point.count / most) * 100}%)` }}
                />
              )}
            </button>
          );
        })}
      </span>
      <span className="col-start-2 flex justify-between gap-2" aria-hidden="true">
        {[...ticks.entries()].map(([place, tick]) => (
          <span key={place} dir="auto" className="whitespace-nowrap">
            {tick}
          </span>
        ))}
      </span>
    </fieldset>
  );
}
