/*
 * Turns presence intervals into text and into positions on a track, with clock times in Tehran.
 * Both mark the end of the day as 24:00 and not as the start of the next one.
 */
import type { PresenceInterval } from '#rules/records/staffPeople.ts';
import { tehranClockFormat } from '../../tehranFormats.ts';

const dayMs = 86_400_000;
const endOfDayText = '۲۴:۰۰';

const clockOf = (time: number | string) => tehranClockFormat.format(new Date(time));

export function describePresenceInterval({ startedAt, endedAt, endsAtMidnight }: PresenceInterval): string {
  const start = clockOf(startedAt);
  // Tested first, so that the flag wins over the end time.
  if (endsAtMidnight) return `از ${start} تا ${endOfDayText}`;
  return endedAt ? `از ${start} تا ${clockOf(endedAt)}` : `از ${start} · هنوز متصل`;
}

export interface PresenceBar {
  interval: PresenceInterval;
  /** Shares of the track's width, 0 to 1. */
  left: number;
  width: number;
}

export interface PresenceTimeline {
  bars: PresenceBar[];
  firstLabel: string;
  /** Null when all intervals begin and end at one moment. */
  lastLabel: string | null;
}

/** The track reaches from the earliest start to the latest end. `now` is when the page was received. */
export function layOutPresence(
  intervals: readonly PresenceInterval[],
  day: string,
  now: number,
): PresenceTimeline {
  // For 2025-12-25 this is 20:30 UTC of that same day.
  const dayEnd = Date.parse(`${day}T00:00:00+03:30`) + dayMs;
  const spans = intervals.map((interval) => {
    const start = Date.parse(interval.startedAt);
    // An open interval lasts until `now`, but not past the end of its day. If `now` lies before
    // the start, the length is 0 instead of negative.
    const end = interval.endedAt ? Date.parse(interval.endedAt) : Math.min(dayEnd, Math.max(start, now));
    return { interval, start, end };
  });
  // Expects at least one interval; an empty list would give Infinity, which is no valid date to
  // format.
  const low = Math.min(...spans.map(({ start }) => start));
  const high = Math.max(...spans.map(({ end }) => end));
  // Zero when everything falls on one moment. Dividing is then avoided and the bar fills the
  // track.
  const length = high - low;
  return {
    bars: spans.map(({ interval, start, end }) => ({
      interval,
      left: length > 0 ? (start - low) / length : 0,
      width: length > 0 ? (end - start) / length : 1,
    })),
    firstLabel: clockOf(low),
    lastLabel: length > 0 ? (high === dayEnd ? endOfDayText : clockOf(high)) : null,
  };
}
