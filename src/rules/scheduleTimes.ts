export const minutesPerDay = 24 * 60;

/** Minutes of a day, without `endMin` itself. */
export interface MinuteRange {
  startMin: number;
  endMin: number;
}

/** "07:05" as minute of the day; null for anything else. */
export function parseClockTime(text: string): number | null {
  const [, hours, minutes] = /^([01]\d|2[0-3]):([0-5]\d)$/.exec(text.trim()) ?? [];
  return hours === undefined ? null : Number(hours) * 60 + Number(minutes);
}

/** Also takes minutes before and after the day. */
export function formatClockTime(minute: number): string {
  const ofDay = ((minute % minutesPerDay) + minutesPerDay) % minutesPerDay;
  return [Math.floor(ofDay / 60), ofDay % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

const tehranClock = new Intl.DateTimeFormat('en-US', {
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
  timeZone: 'Asia/Tehran',
});

export function tehranMinuteOfDay(time: number | Date = Date.now()): number {
  const parts = tehranClock.formatToParts(time);
  const read = (type: string) => Number(parts.find((part) => part.type === type)?.value ?? 0);
  return read('hour') * 60 + read('minute');
}

/** Equal times mean the whole day; a window that runs over midnight has two ranges. */
export function scheduleSegments(startTime: string, endTime: string): MinuteRange[] {
  const start = parseClockTime(startTime);
  const end = parseClockTime(endTime);
  if (start === null || end === null) return [];
  if (start === end) return [{ startMin: 0, endMin: minutesPerDay }];
  if (start < end) return [{ startMin: start, endMin: end }];
  return [
    { startMin: start, endMin: minutesPerDay },
    { startMin: 0, endMin: end },
  ];
}
