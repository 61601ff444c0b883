/** By `readyState`, for media without known duration or ranges: nothing, metadata, current, future and enough data. */
const readyPercents = [0, 20, 45, 75, 100];

export function getBufferedPercent(
  element: Pick<HTMLMediaElement, 'buffered' | 'duration' | 'readyState'>,
): number {
  const { buffered, duration, readyState } = element;
  if (!(duration > 0 && Number.isFinite(duration) && buffered.length > 0))
    return readyPercents[readyState] ?? 0;
  const ends = Array.from({ length: buffered.length }, (_, range) => buffered.end(range));
  return Math.min(100, Math.max(0, Math.round((Math.max(...ends) / duration) * 100)));
}
