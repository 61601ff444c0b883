/*
 * Draws a day's intervals as bars on one track and tells the exact times of the one that was
 * clicked. Positions come from `layOutPresence` as shares of the width and become percentages
 * here. The same intervals are also listed as text, for times that are hard to hit on the track.
 */
import { useState } from 'react';
import type { PresenceInterval } from '#rules/records/staffPeople.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { describePresenceInterval, layOutPresence } from './presenceTimeline.ts';

/** In pixels: even the shortest interval can be seen and touched. */
const leastBarWidth = 4;

interface PresenceTrackProps {
  intervals: readonly PresenceInterval[];
  day: string;
  /** When the intervals were received. */
  receivedAt: number;
}

export function PresenceTrack({ intervals, day, receivedAt }: PresenceTrackProps) {
  // The start time is kept instead of the object, so the selection survives a refresh that brings
  // new objects. If no interval on the page has it, the hint is shown again. Start times also
  // serve as keys, so they must differ within a page.
  const [selectedStart, setSelectedStart] = useState<string | null>(null);
  const selected = intervals.find(({ startedAt }) => startedAt === selectedStart);
  const { bars, firstLabel, lastLabel } = layOutPresence(intervals, day, receivedAt);
  // The CSS limits keep narrow bars visible. A moment at the very end has left 1 and width 0: it
  // gets 4px of width and is moved to 100% - 4px, as the track cuts off whatever overflows.
  // Intervals still open have their own colour, and the selected bar is raised above its
  // neighbours.
  return (
    <div className="rounded-2xl bg-white/80 p-3">
      <p role="status" className="text-center text-sm font-bold">
        {selected ? describePresenceInterval(selected) : 'برای دیدن ساعت دقیق، یک بازه را انتخاب کنید.'}
      </p>
      <div dir="ltr" className="relative mt-3 h-11 overflow-hidden rounded-lg bg-ink/10">
        {bars.map(({ interval, left, width }) => (
          <button
            key={interval.startedAt}
            type="button"
            aria-label={describePresenceInterval(interval)}
            aria-pressed={interval === selected}
            className={joinClasses(
              'absolute inset-y-0 rounded-sm',
              interval.endedAt ? 'bg-[#2b86e8]' : 'bg-leaf',
              interval === selected && 'z-10 inset-ring-3 inset-ring-ink',
            )}
            style={{
              left: `min(${left * 100}%, 100% - ${leastBarWidth}px)`,
              width: `max(${width * 100}%, ${leastBarWidth}px)`,
            }}
            onClick={() => setSelectedStart(interval.startedAt)}
          />
        ))}
      </div>
      <p dir="ltr" className="mt-1 flex justify-between text-xs font-bold text-ink/70">
        <span>{firstLabel}</span>
        <span>{lastLabel}</span>
      </p>
      <details className="mt-2 text-sm">
        <summary className="cursor-pointer py-1.5 font-bold">ساعت دقیق بازه‌ها</summary>
        <ul className="max-h-32 overflow-y-auto overscroll-contain leading-7">
          {intervals.map((interval) => (
            <li key={interval.startedAt}>{describePresenceInterval(interval)}</li>
          ))}
        </ul>
      </details>
    </div>
  );
}
