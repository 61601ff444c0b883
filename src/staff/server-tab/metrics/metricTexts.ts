/**
 * Turns byte counts, seconds and timestamps into short display texts. The functions are
 * independent of one another and hold no state beyond this unit list and one shared date
 * formatter.
 */
const byteUnits = ['KB', 'MB', 'GB', 'TB'] as const;

/** "1023 B", "1.5 KB", "12 MB". */
export function formatBytes(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  let value = bytes / 1024;
  let unit = 0;
  // The second condition keeps the index inside the list, so 2048 * 1024 ** 4 stays at the last
  // unit as "2048 TB".
  while (value >= 1024 && unit < byteUnits.length - 1) {
    value /= 1024;
    unit += 1;
  }
  return `${value.toFixed(value >= 10 ? 0 : 1)} ${byteUnits[unit]}`;
}

/** "2d 3h 4m 5s", without leading zeros. */
export function formatUptime(seconds: number): string {
  const whole = Math.floor(Math.max(0, seconds));
  const parts = [
    [Math.floor(whole / 86_400), 'd'],
    [Math.floor(whole / 3600) % 24, 'h'],
    [Math.floor(whole / 60) % 60, 'm'],
    [whole % 60, 's'],
  ] as const;
  // For 3600 the first nonzero part is the hours, which gives "1h 0m 0s". With zero seconds
  // nothing is found, and `slice(-1)` keeps the last part, "0s".
  const first = parts.findIndex(([count]) => count > 0);
  return parts
    .slice(first < 0 ? -1 : first)
    .map(([count, unit]) => `${count}${unit}`)
    .join(' ');
}

const sampleTimeFormat = new Intl.DateTimeFormat('en-US', { dateStyle: 'short', timeStyle: 'medium' });

/** In the device's time zone. */
export const formatSampleTime = (timestamp: string | number): string =>
  sampleTimeFormat.format(new Date(timestamp));
